/** What many add-ons do to a page: its texts are gone, and the same words stand in elements of theirs. */
export function putWordsInElements(root: Element): void {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  for (const text of texts) {
    const word = document.createElement("b");
    word.textContent = text.data;
    text.replaceWith(word);
  }
}
