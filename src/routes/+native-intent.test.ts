/*
 * Checks that the share path leads home only as a whole segment: "/reshare" and "/share-2" come
 * back unchanged.
 */
import { expect, it } from "vitest";
import { redirectSystemPath } from "./+native-intent";

it.each([
  ["share", "/"],
  ["web+orvelline://share/1", "/"],
  ["/share?title=a", "/"],
  ["/reshare", "/reshare"],
  ["/share-2", "/share-2"],
  ["/conversation/42", "/conversation/42"],
])("routes %s to %s", (path, routed) => {
  expect(redirectSystemPath({ path })).toBe(routed);
});
