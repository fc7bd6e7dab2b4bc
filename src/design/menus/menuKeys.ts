import { focusNeighbour, tabStops } from "../layers/focus";

/** The arrows go round the rows, Home and End to their ends. They also lead in from a text field. */
export function moveBetweenRows(menu: HTMLElement, event: KeyboardEvent): void {
  const rows = tabStops(menu);
  const inside = menu.contains(event.target as Node);
  if (event.key === "ArrowDown") focusNeighbour(rows, 1);
  else if (event.key === "ArrowUp") focusNeighbour(rows, -1);
  else if (event.key === "Home" && inside) rows[0]?.focus();
  else if (event.key === "End" && inside) rows.at(-1)?.focus();
  else return;
  event.preventDefault();
  event.stopPropagation();
}
