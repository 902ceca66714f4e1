import { PopUp } from 'core';

export const { open: openPopUp, close, leave, answer } = PopUp;
