/*
 * Resolves links to routes by name and parameters, then drives a stack of screens through
 * `replace`, `push`, `close` and `setParams`. Each case creates a router of its own, so no stack
 * carries over.
 */
import { expect, test } from "vitest";
import { createRouter, type Href, type RouteConfig, type Router } from "./router";

/**
 * `conversation/[id]` stands before `conversation/new`, so the literal name must win by having
 * fewer parameters, not by its place.
 */
const config: RouteConfig = {
  names: ["_layout", "index", "conversation/[id]", "conversation/new", "intro"],
  redirectSystemPath: ({ path }) => (path.includes("shared") ? "/" : path),
};
const paths = (router: Router) => router.state.getSnapshot().entries.map((entry) => entry.pathname);

test.each<[Href, string, object]>([
  ["/conversation/a%2Fb/?focusMessage=m#x", "conversation/[id]", { id: "a/b", focusMessage: "m" }],
  [
    { pathname: "/conversation/[id]", params: { id: "a?b", q: "c&d", none: undefined } },
    "conversation/[id]",
    { id: "a?b", q: "c&d" },
  ],
  ["/conversation/a?id=b", "conversation/[id]", { id: "a" }],
  ["/conversation/a?q=first&q=last", "conversation/[id]", { id: "a", q: "first" }],
  ["/conversation/new", "conversation/new", {}],
  ["/conversation/shared", "index", {}],
  ["/conversation/%E0", "index", {}],
  ["/conversation", "index", {}],
  ["/_layout", "index", {}],
])("%j leads to %s", (href, name, params) => {
  const route = createRouter(config).resolve(href);
  expect([route.name, route.params]).toEqual([name, params]);
});

// With two screens, `close(5)` works out 2 - 5 = -3 and raises it to 1, so the home stays.
test("the home lies beneath a deep start, can't be closed, and never stands on itself", () => {
  const router = createRouter(config, "/intro");
  expect(paths(router)).toEqual(["/", "/intro"]);
  router.replace("/");
  expect(paths(router)).toEqual(["/"]);
  router.push("/conversation/a");
  router.close(5);
  expect([paths(router), router.canGoBack()]).toEqual([["/"], false]);
});

// The undefined value drops out and the path becomes `/conversation/a?depth=2`; its route name is
// still the top's, so the key is kept.
test("new parameters keep the screen", () => {
  const router = createRouter(config, "/conversation/a?focusMessage=m");
  const { key } = router.state.getSnapshot().top;
  router.setParams({ focusMessage: undefined, depth: "2" });
  const { top } = router.state.getSnapshot();
  expect([top.key, top.params]).toEqual([key, { id: "a", depth: "2" }]);
});
