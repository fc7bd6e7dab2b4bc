import { expect, it } from "vitest";
import { locateMentions } from "./chosenMentions";

it.each([
  ["in the order chosen", "@Sea and @Sun", ["Sea", "Sun"], [], ["Sea 0-4", "Sun 9-13"]],
  ["without those that were deleted", "and @Sun", ["Sea", "Sun"], [], ["Sun 4-8"]],
  ["twice", "@Sea @Sea", ["Sea", "Sea"], [], ["Sea 0-4", "Sea 5-9"]],
  ["beside a stored one of the same words", "@Sea @Sea", ["Sea"], [{ start: 0 }], ["Sea 5-9"]],
])("finds mentions %s", (_, text, labels, stored, found) => {
  const chosen = labels.map((label) => ({ label, targetMessageId: label }));
  const mentions = locateMentions(text, chosen, stored);
  expect(mentions.map(({ targetMessageId, start, end }) => `${targetMessageId} ${start}-${end}`)).toEqual(
    found,
  );
});
