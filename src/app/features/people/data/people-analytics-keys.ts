export const PEOPLE_ANALYTICS_KEYS = { peoplePage: 'people', peopleListItem: 'people_list_item' } as const;
