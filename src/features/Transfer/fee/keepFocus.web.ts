/** Lets a button be pressed without taking the focus from the field in use. */
export const keepFocus: object = {
  onMouseDown: (event: { preventDefault: () => void }) => event.preventDefault(),
};
