export const isWeb = (address: unknown): address is string => /^https?:\/\//.test(String(address));
