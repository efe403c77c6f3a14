/** Lets a button be pressed without taking the focus from the field in use, which a phone never does. */
export const keepFocus: object = {};
