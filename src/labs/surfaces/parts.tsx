/*
 * Gives the surfaces lab its plain button and its line of text.
 */
import type { ReactNode } from "react";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import styles from "./NativeSurfacesLab.module.css";

/**
 * Drops the press event, so bench methods can be passed directly.
 */
export function LabButton({ label, onPress }: { label: string; onPress(): void }) {
  return (
    <Pressable className={styles.button} onPress={() => onPress()}>
      {label}
    </Pressable>
  );
}

export function Line({ children }: { children: ReactNode }) {
  return (
    <Text as="p" variant="callout">
      {children}
    </Text>
  );
}
