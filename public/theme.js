// Runs before the first paint, so that nobody sees a flash of the wrong background. The theme takes over later.
(() => {
  let preference = null;
  try {
    preference = localStorage.getItem("orvelline.preferences.theme");
  } catch {
    // Blocked site data: follow the system.
  }
  const dark =
    preference === "dark" || (preference !== "light" && matchMedia("(prefers-color-scheme: dark)").matches);
  const background = dark ? "#111111" : "#F7F2E8";
  const { style } = document.documentElement;
  style.setProperty("--color-background", background);
  style.background = "var(--color-background)";
  style.colorScheme = dark ? "dark" : "only light";
  document.querySelector('meta[name="theme-color"]').content = background;
})();
