/*
 * Feeds failed calls to the running announcement and collects the titles that the alert store then
 * shows. The order matters: what must stay silent comes first, since the announcement speaks only
 * once.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { currentAlert } from "@/platform/alert";
import { noteFailedCall } from "@/platform/failures";
import { announceDamage } from "./damagedNotebook";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

test("a damaged notebook is told of once, but no failure that may pass, nor the preferences' own file", () => {
  onTestFinished(announceDamage());
  const titles: (string | undefined)[] = [];
  onTestFinished(currentAlert.subscribe(() => titles.push(currentAlert.getSnapshot()?.title)));
  const damage = new Error("SQLITE_CORRUPT: sqlite3 result code 11: database disk image is malformed");
  noteFailedCall(["database", "members"], new Error("SQLITE_IOERR_READ: sqlite3 result code 266"));
  noteFailedCall(["storage", "write"], damage);
  expect(titles).toEqual([]);
  // Here the damage is found one level down, in `cause`. The bare error on the next line adds no
  // second title.
  noteFailedCall(["database", "members"], new Error("refused", { cause: damage }));
  noteFailedCall(["database", "members"], damage);
  expect(titles).toEqual(["Your notebook’s file is damaged"]);
});
