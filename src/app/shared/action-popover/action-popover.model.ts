export const ActionPopoverType = { Phone: 'phone', Email: 'email', Website: 'website' } as const;
export type ActionPopoverType = (typeof ActionPopoverType)[keyof typeof ActionPopoverType];

export const ACTION_POPOVER_TEXTS = {
  email: {
    glyph: 'email',
    header: 'ACTION_POPOVER_EMAIL_HEADER',
    toast: 'ACTION_POPOVER_EMAIL_TOAST',
    hint: 'ACTION_POPOVER_EMAIL_HINT',
  },
  phone: {
    glyph: 'phone',
    header: 'ACTION_POPOVER_PHONE_HEADER',
    toast: 'ACTION_POPOVER_PHONE_TOAST',
    hint: 'ACTION_POPOVER_PHONE_HINT',
  },
  website: {
    glyph: 'launch',
    header: 'ACTION_POPOVER_WEBSITE_HEADER',
    toast: 'ACTION_POPOVER_WEBSITE_TOAST',
    hint: 'ACTION_POPOVER_WEBSITE_HINT',
  },
};
