import type { ReactNode } from "react";
import { render } from "vitest-browser-react";
import { ThemeProvider } from "@/design/ThemeProvider";

/**
 * Renders as the app does: inside the frame `#app`, under the theme provider and the base styles.
 * The provider reads the preferences when it mounts, so write them before.
 */
export function renderThemed(ui: ReactNode) {
  const container = document.createElement("div");
  container.id = "app";
  document.body.append(container);
  return render(ui, { container, baseElement: document.body, wrapper: ThemeProvider });
}
