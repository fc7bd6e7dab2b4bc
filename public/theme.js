// With a password in the page's address the app would start twice. `location` leaves it out.
if (document.URL.split("#")[0] !== location.href.split("#")[0]) location.replace(location.href);

// Written in the page, this tag would have Chromium fetch nothing ahead, which costs a first visit half a second.
const { policy } = document.currentScript.dataset;
if (policy) {
  const tag = { httpEquiv: "Content-Security-Policy", content: policy };
  document.head.append(Object.assign(document.createElement("meta"), tag));
}

/** With blocked site data there is none. */
function stored(name) {
  try {
    return localStorage.getItem(`orvelline.${name}`);
  } catch {
    return null;
  }
}

// Runs before the first paint, so that nobody sees a flash of the wrong background. The theme takes over later.
(() => {
  const preference = stored("preferences.theme");
  const dark =
    preference === "dark" || (preference !== "light" && matchMedia("(prefers-color-scheme: dark)").matches);
  const background = dark ? "#111111" : "#F7F2E8";
  const { style } = document.documentElement;
  style.setProperty("--color-background", background);
  style.background = "var(--color-background)";
  style.colorScheme = dark ? "dark" : "only light";
  document.querySelector('meta[name="theme-color"]').content = background;
})();

(() => {
  // It has every file at hand.
  const { controller } = navigator.serviceWorker || {};

  // A first visit would ask for the intro's files late, and for one after another.
  if (!controller && stored("onboarding.done") !== "1")
    for (const link of document.querySelectorAll("link[data-rel]")) link.rel = link.dataset.rel;

  // A sign of life, which the app draws over. An ordinary start is done before, also on a slow phone.
  function showMark() {
    const app = document.getElementById("app");
    // The page itself may still be on its way.
    if (!app && document.readyState === "loading") setTimeout(showMark, 100);
    if (!app || app.querySelector("[data-place] > *")) return;
    const mark = "var(--color-background) url(/icons/icon.svg) center / 93px no-repeat";
    document.documentElement.style.setProperty("--nothing-yet", mark);
    app.style.cssText = "position: fixed; inset: 0; background: var(--nothing-yet)";
  }
  setTimeout(showMark, controller ? 2000 : 600);
})();

/** For when the app's modules can't do it. */
function showNotice(title, text) {
  const { body } = document;
  body.innerHTML = `<h1>${title}</h1> <p>${text}</p> <button>Try again</button>`;
  body.style.cssText = "margin: 25vh 24px; font: 1.0625rem / 1.5 system-ui, sans-serif; text-align: center";
  body.firstChild.style.fontSize = "1.25rem";
  body.lastChild.style.cssText = "font: inherit; padding: 11px 24px";
  body.lastChild.addEventListener("click", () => location.reload());
}

// Somewhat newer ones can draw the app's own notice, which is in the person's language.
if (!Object.hasOwn) {
  addEventListener("DOMContentLoaded", () =>
    showNotice(
      "This browser is too old",
      "Orvelline needs a newer browser to keep your notes safe. Update this one, or open Orvelline in another.",
    ),
  );
}

// The first script says what else is missing, but only once it is there itself. Another's script may fail, such as one
// that a host adds or, later, an extension's; and a reload in the middle ends the script's way with an error, too.
const start = new AbortController();
for (const end of ["load", "beforeunload"])
  addEventListener(end, () => start.abort(), { signal: start.signal });
addEventListener(
  "error",
  ({ target }) => {
    if (target.type !== "module" || !target.src.startsWith(`${location.origin}/assets/`)) return;
    showNotice("A part of Orvelline couldn’t be loaded.", "Check your connection, then try again.");
  },
  { capture: true, signal: start.signal },
);

// The page's own words are for when this script is missing. They are hidden as they arrive, before anything is painted.
new MutationObserver((_, observer) => {
  const words = document.querySelector("#app > p");
  if (!words) return;
  words.hidden = true;
  observer.disconnect();
}).observe(document, { childList: true, subtree: true });
