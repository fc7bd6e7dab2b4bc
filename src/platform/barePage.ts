/** Puts a few words and one button on the page without any of the app's modules or styles, for when those are missing. */
export function showBarePage(
  words: { title: string; body: string; button: string },
  onPress: () => void,
): void {
  const element = (tag: string, style: string, ...children: (Node | string)[]) => {
    const made = document.createElement(tag);
    made.style.cssText = style;
    made.append(...children);
    return made;
  };
  const button = element(
    "button",
    "font: inherit; padding: 11px 24px; border: 1px solid; border-radius: 22px",
    words.button,
  );
  button.addEventListener("click", onPress);
  document.body.replaceChildren(
    element(
      "main",
      `position: fixed; inset: 0; display: grid; place-content: center; justify-items: center; gap: 16px;
        padding: 24px; font: 1.0625rem / 1.3 system-ui, sans-serif; color: CanvasText; text-align: center`,
      element("h1", "margin: 0; font-size: 1.25rem; font-weight: 600", words.title),
      element("p", "margin: 0; max-width: 420px", words.body),
      button,
    ),
  );
}
