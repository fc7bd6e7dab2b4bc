/*
 * Checks against a fake store which stored geometries are accepted and when one is written. The
 * tested module also keeps geometries in memory, beyond a single test, so every case works under
 * an id of its own.
 */
import { expect, test, vi } from "vitest";
import { storedValues } from "@/platform/fakes/keyValue";
import { readMeasuredGeometry, rememberMeasuredGeometry } from "./measuredGeometry";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

const GEOMETRY = { header: 80, dock: 72, inset: 24 };
const keyOf = (id: string) => `orvelline.chat.geometry.${id}`;

test.each([
  ["fits", JSON.stringify(GEOMETRY), GEOMETRY],
  ["another inset", JSON.stringify({ ...GEOMETRY, inset: 0 }), undefined],
  ["no number", JSON.stringify({ ...GEOMETRY, dock: "72" }), undefined],
  ["null", "null", undefined],
  ["broken", "{", undefined],
])("a stored geometry is taken only when it fits: %s", (id, stored, expected) => {
  storedValues.set(keyOf(id), stored);
  expect(readMeasuredGeometry(id, 24)).toEqual(expected);
});

test("only a change is written, and what is held counts only under its own inset", () => {
  rememberMeasuredGeometry("held", GEOMETRY);
  expect(storedValues.get(keyOf("held"))).toBe('{"header":80,"dock":72,"inset":24}');
  // Emptying the store makes a second write visible. The copy has equal numbers but another
  // identity, so this also shows that values are compared. The reads below can then only be
  // answered from memory.
  storedValues.clear();
  rememberMeasuredGeometry("held", { ...GEOMETRY });
  expect(storedValues.size).toBe(0);
  expect([readMeasuredGeometry("held", 24), readMeasuredGeometry("held", 0)]).toEqual([GEOMETRY, undefined]);
});
