/*
 * Keeps one deck alive while rows, size, language and motion setting change around it. Each render
 * refreshes what the host answers, and effects bring the deck back to rest or put the keyboard
 * away. The caller gets the deck with the stored values it draws from.
 */
import { useEffect, useLayoutEffect, useState } from "react";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import { appState } from "@/platform/appState";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { Size } from "@/platform/window";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { spokenTitle } from "../row/rowTexts";
import { createDeck, type DeckHost } from "./deck";
import { spatialSelection, spatialStep } from "./spatialModel";

interface DeckInputs extends Pick<DeckHost, "rows" | "ready" | "onOpen" | "onClose">, Size {}

/** The deck over these rows. It comes to rest whenever the cards or the frame change, and when the app is hidden. */
export function useDeck({ rows, ready, width, height, onOpen, onClose }: DeckInputs) {
  const { strings } = useAppLanguage();
  const reducedMotion = useReduceMotion();
  const foreground = useStore(appState) === "active";
  const host = useLatestCallback(
    (): DeckHost => ({
      rows,
      ready,
      reducedMotion,
      step: spatialStep(width),
      onPaged: (row: ConversationRowVM, index) =>
        announce(`${spokenTitle(row, strings)}, ${index + 1} / ${rows.length}`),
      onOpen,
      onOpenFailed: () => showAlert(strings.loadFailed),
      onClose() {
        keyboard.dismiss();
        onClose();
      },
    }),
  );
  // Made once, in the state initializer, so later renders reach it only through `host`.
  const [deck] = useState(() => createDeck(host));
  const opening = useStore(deck.opening);
  const selectedIndex = spatialSelection(rows, useStore(deck.selectedId));
  // A string compares by value: a reload that brings the same ids in the same order leaves a
  // running gesture alone.
  const order = rows.map(({ id }) => id).join();

  // A layout effect, so the deck is at rest before the new cards or frame are painted.
  useLayoutEffect(() => deck.snapBack(), [deck, order, width, height, reducedMotion, foreground]);
  useEffect(() => deck.dispose, [deck]);
  useEffect(() => {
    if (opening || !foreground) keyboard.dismiss();
  }, [opening, foreground]);

  return { deck, opening, selectedIndex };
}
