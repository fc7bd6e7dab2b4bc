// The baseline of a scroll: the least that a window of measured rows must do on its way upwards.

const scroller = document.querySelector("[data-testid=bare-list]") as HTMLElement;
const rows = scroller.firstElementChild as HTMLElement;
// Set here: the server's content security policy allows no styles in the markup.
document.body.style.cssText = "margin: 0; font: 17px / 22px sans-serif";
scroller.style.cssText = "height: 100vh; overflow: auto; overflow-anchor: none";
rows.style.cssText = "position: relative; height: 1000000px";
let top = rows.offsetHeight;
let count = 0;

function moveWindow() {
  const { scrollTop, clientHeight } = scroller;
  while (top > scrollTop - clientHeight) {
    const row = document.createElement("div");
    row.dataset.key = `${++count}`;
    row.textContent = `Note ${count}. ${"The light was good on the river this morning. ".repeat(count % 6)}`;
    row.style.cssText = "position: absolute; inset-inline: 80px 20px; padding: 24px 12px";
    rows.prepend(row);
    top -= row.offsetHeight;
    row.style.top = `${top}px`;
  }
  for (const row of [...rows.children] as HTMLElement[]) {
    if (Number.parseFloat(row.style.top) > scrollTop + 2 * clientHeight) row.remove();
  }
}

scroller.scrollTop = top;
scroller.addEventListener("scroll", moveWindow, { passive: true });
moveWindow();

export {};
