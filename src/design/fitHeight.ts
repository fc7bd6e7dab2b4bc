/** Makes a field as high as its text. Not every browser knows `field-sizing`. The stylesheet bounds the height. */
export function fitHeight(field: HTMLTextAreaElement | null): void {
  if (!field) return;
  const { scrollTop } = field;
  field.style.height = "auto";
  field.style.height = `${field.scrollHeight}px`;
  field.scrollTop = scrollTop;
}
