/** Percent of what the customer paid. `partner` is percent of what the user earns whom the partner introduced. */
export const rates = { service: 5, flow: 3, card: 2, partner: 10, smb: 1 };
