import type { Page } from "playwright-core";

/** Runs the script first in every worker that the page starts from now on. Service workers must be blocked. */
export async function patchNewWorkers(page: Page, script: string): Promise<void> {
  await page.route(/\/assets\/\w*[wW]orker-[\w-]+\.js$/, async (route) => {
    // Only the browser knows the names below "localhost".
    const url = route
      .request()
      .url()
      .replace(/[\w-]+\.localhost/, "127.0.0.1");
    const code = await (await fetch(url)).text();
    await route.fulfill({ contentType: "text/javascript", body: `{${script}}\n${code}` });
  });
}
