export const version = { version: '3.22.6' };
