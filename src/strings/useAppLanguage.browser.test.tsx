/*
 * Shows in a real browser that one change of language reaches a component through both hooks, and
 * reaches the document's language attribute as well.
 */
import { afterEach, expect, test } from "vitest";
import { render } from "vitest-browser-react";
import { loadOtherLanguages, setAppLanguage } from "./language";
import { useAppLanguage, useWebStrings } from "./useAppLanguage";

function Words() {
  const { strings, setPreference } = useAppLanguage();
  const web = useWebStrings();
  return (
    <button type="button" onClick={() => setPreference("pt")}>
      {strings.settings} · {web.useHere}
    </button>
  );
}

// The click stores a preference, which would otherwise carry over into later tests.
afterEach(() => localStorage.removeItem("orvelline.preferences.language"));

test("a change of language draws the texts of both tables again and marks the document", async () => {
  setAppLanguage("en");
  // Awaited first, so that the Portuguese texts are loaded before the click asks for them.
  await loadOtherLanguages();
  const screen = await render(<Words />);
  await screen.getByText("Settings · Use here").click();

  await expect.element(screen.getByText("Ajustes · Usar aqui")).toBeVisible();
  expect(document.documentElement.lang).toBe("pt-BR");
});
