import type { WidgetColumn, WidgetRow } from '@features/content/widgets/data/widget.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';

const uuid = (serial: number) => `d0000000-0000-4000-8000-${String(serial).padStart(12, '0')}`;

export const widgetRowsOf = eventState((): WidgetRow[] =>
  ['40', '50', '50'].map((height, order) => ({ uuid: uuid(order), widget: MODULE_IDS.widgets, order, height })),
);

export const widgetColumnsOf = eventState((event): WidgetColumn[] => {
  const tile = (name: string, width = 200) => `${event.platform.apiOrigin}/pictures/tiles/${name}/${width}/tile.svg`;
  const tiles = [
    [0, 100, tile('calendar', 500), 'What’s on today', 'OPEN_MODULE', MODULE_IDS.agenda],
    [1, 50, tile('pin'), 'Floor plan', 'OPEN_MAP', 1],
    [1, 50, tile('microphone'), 'Speakers', 'OPEN_MODULE', MODULE_IDS.speakers],
    [2, 50, tile('wifi'), 'Wi-Fi', 'OPEN_INFOBOOTH', 2],
    [2, 50, tile('cup'), 'Free coffee', 'OPEN_DIALOG', 'Bring your own cup to the café and the coffee is on us.'],
  ] as const;
  return tiles.map(([row, flex, icon_image, overlay_text, action, value], order) => ({
    uuid: uuid(100 + order),
    row: uuid(row),
    order,
    flex,
    icon_image,
    overlay_text,
    actions: [{ id: 60 + order, action, value: String(value) }],
  }));
});
