import type { ComponentType, ReactNode } from "react";
import { render } from "vitest-browser-react";
import { ThemeProvider } from "@/design/theme/ThemeProvider";
import { OverlayHosts } from "@/surfaces/OverlayHosts";

function renderInFrame(ui: ReactNode, wrapper: ComponentType<{ children: ReactNode }>) {
  const container = document.createElement("div");
  container.id = "app";
  document.body.append(container);
  return render(ui, { container, baseElement: document.body, wrapper });
}

/**
 * Renders as the app does: inside the frame `#app`, under the theme provider and the base styles.
 * The provider reads the preferences when it mounts, so write them before.
 */
export function renderThemed(ui: ReactNode) {
  return renderInFrame(ui, ThemeProvider);
}

/** Like `renderThemed`, and menus, callouts and alerts open, and the screen recedes behind sheets. */
export function renderWithHosts(ui: ReactNode) {
  return renderInFrame(ui, ({ children }) => (
    <ThemeProvider>
      <OverlayHosts>{children}</OverlayHosts>
    </ThemeProvider>
  ));
}
