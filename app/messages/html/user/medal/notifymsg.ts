// For pages that route notices without being part of the message centre.
export { router } from './_routes';
