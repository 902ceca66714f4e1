/** The page's windows and dialogs. They are built on the requests, which therefore reach them only when in need. */
export const ui = () => import('../ui/VekApiUI').then(({ VekApiUI }) => VekApiUI);

export const toast = async (text: string): Promise<void> => void (await ui()).showToast(text);

/** The overlay goes by itself when the page's requests have ended. */
export const showLoader = async (): Promise<void> => (await ui()).loader.show();
