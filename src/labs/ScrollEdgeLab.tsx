/*
 * Draws a test page for judging by eye how content passes under a floating header. The header is
 * handed to ScrollEdgePane, which gives its height back to the function that draws the list. The
 * rows repeat the diagnostic palette with marks and small text, so strong edges keep moving past
 * the header while scrolling.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { OrvellineMark } from "@/design/OrvellineMark";
import { SCROLL_EDGE_DIAGNOSTIC_PALETTE } from "@/design/panes/paneColors";
import { ScrollEdgePane } from "@/design/panes/ScrollEdgePane";
import { Text } from "@/design/Text";
import { systemVersion } from "@/platform/systemVersion";
import { useRouter } from "@/shell/navigation/navigation";
import styles from "./ScrollEdgeLab.module.css";

/**
 * Numbers from 1 to 24, which serve both as keys and as the visible row labels.
 */
const ROW_NUMBERS = Array.from({ length: 24 }, (_, index) => index + 1);

/** Strong colours and fine letters under a floating header, to judge the header's edge by. */
export function ScrollEdgeLab() {
  const router = useRouter();

  // Of the status texts only the system version is read while running. The rest is fixed wording,
  // so it doesn't change with what the pane does.
  const header = (
    <header className={styles.header}>
      <div className={styles.title}>
        <NativeGlassButton symbol="back" label="Voltar" onPress={() => router.back()} />
        <Text as="h1" variant="headline">
          Desfoque progressivo
        </Text>
      </div>
      <Text as="p" role="status" variant="caption" color="textSecondary">
        Fallback: sem vínculo UIKit
      </Text>
      <Text as="p" variant="caption" color="textSecondary" testID="scroll-edge-registration">
        {`OS ${systemVersion()} · protocolo ausente · views 0/3 · evento aguardando · fonte ?`}
      </Text>
    </header>
  );

  // The list is padded by the header's height, so the first row starts below the header and slides
  // under it only when scrolled. The language is set to Portuguese because the page's texts are
  // written in it, whatever the app's language. Each strip uses the colour itself as key, so the
  // palette must not contain the same colour twice.
  return (
    <ScrollEdgePane role="main" lang="pt" className="fill" testID="scroll-edge-lab" header={header}>
      {(headerHeight) => (
        <div className={styles.list} style={{ paddingTop: headerHeight }} data-testid="scroll-edge-lab-list">
          <Text as="p" variant="callout" color="textSecondary" className={styles.row}>
            Role as bordas coloridas e letras sob o cabeçalho. Confira a transição, alterne o tema nos Ajustes
            e repita com Reduzir Transparência.
          </Text>
          {ROW_NUMBERS.map((number) => (
            <div key={number} className={styles.row}>
              <div className={styles.strip}>
                {SCROLL_EDGE_DIAGNOSTIC_PALETTE.map((background) => (
                  <div key={background} style={{ background }}>
                    <OrvellineMark size={48} />
                  </div>
                ))}
              </div>
              <Text as="p">Linha {number} · ABCDEFGH 0123456789 · contornos finos e texto de contraste.</Text>
            </div>
          ))}
        </div>
      )}
    </ScrollEdgePane>
  );
}
