import { expect, it } from "vitest";
import { redirectSystemPath } from "./+native-intent";

it.each([
  ["share-intake", "/"],
  ["web+orvelline://share-intake/1", "/"],
  ["/share-intake?title=a", "/"],
  ["/reshare-intake", "/reshare-intake"],
  ["/share-intake-2", "/share-intake-2"],
  ["/conversation/42", "/conversation/42"],
])("routes %s to %s", (path, routed) => {
  expect(redirectSystemPath({ path })).toBe(routed);
});
