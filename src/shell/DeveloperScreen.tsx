/*
 * Frames the developer pages and supplies the text they show when a lab is refused. With a title,
 * the frame gets a header whose button goes back through the router; without one, the page offers
 * no way back of its own.
 */
import type { ReactNode } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./DeveloperScreen.module.css";
import { useRouter } from "./navigation/navigation";

/** The frame of a hidden address: a header when it has a title, and room for a lab or its refusal. */
export function DeveloperScreen({ title, children }: { title?: string; children: ReactNode }) {
  const { strings } = useAppLanguage();
  const router = useRouter();
  // An empty title counts as none: the condition then yields an empty string, for which React
  // draws nothing.
  return (
    <main className={styles.screen}>
      {title && (
        <header className={styles.header}>
          <NativeGlassButton symbol="back" label={strings.back} onPress={() => router.back()} />
          <Text as="h1" variant="title" lines={1} cap={2}>
            {title}
          </Text>
        </header>
      )}
      {children}
    </main>
  );
}

/**
 * Takes a plain string only. Without a color, the choice is left to Text.
 */
export function Refusal({ color, children }: { color?: ColorRole; children: string }) {
  return (
    <Text as="p" color={color} align="center" className={styles.refusal}>
      {children}
    </Text>
  );
}
