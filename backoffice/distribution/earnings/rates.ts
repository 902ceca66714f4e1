/** In percent: of what the customer paid, and for the partner of what the one earned whom she brought in. */
export const rates = { service: 5, flow: 3, card: 2, partner: 10, smb: 1 };
