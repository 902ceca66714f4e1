// What the payment does not do yet: a link with which the customer pays on his own phone.

/** The button that makes one, beside the scanner's: its title and the function that it calls. */
export const linkButton: [title: string, tap: string] | undefined = undefined;

/** Ends a link that was made, and answers as `cancelPayment` does. */
export const closeLink = async (): Promise<string | undefined> => '';
