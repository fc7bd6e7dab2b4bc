/*
 * Hosts the tools' surface and decides what it shows: the menu, or one panel laid over it. The
 * controller holds the shared state: its target says whether the tools are open, and its panel
 * store says which panel is up, null meaning the menu. Choosing a tool either sets that panel or
 * passes the choice to the host. The ways back and out go through one helper, so that scanned
 * pages get their say before the scan panel is left.
 */
import { useEffect, useRef, useState } from "react";
import { classes, css } from "@/design/css";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { moveBetweenRows } from "@/design/menus/menuKeys";
import { getNativeMenuColors } from "@/design/theme/nativeMenuColors";
import { useThemeMode } from "@/design/theme/useTheme";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { photoLibraryAvailable } from "@/media/library/photoLibrary";
import { liveCameraAvailable } from "@/platform/capture/cameraPermission";
import { photoFolderName } from "@/platform/capture/photoFolder";
import { systemTimers } from "@/platform/timers";
import { fontScale, frameSize } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ComposerCameraPanel } from "./capture/ComposerCameraPanel";
import { ComposerScanPanel } from "./capture/ComposerScanPanel";
import { type ScannedPages, scannedPages } from "./capture/scannedPages";
import { focusUnlessTyping } from "./focusUnlessTyping";
import { ComposerPhotoGallery } from "./gallery/ComposerPhotoGallery";
import { MorphToolsMenu, offeredTools } from "./MorphToolsMenu";
import { toolsSizes } from "./morphGeometry";
import styles from "./ToolsLayer.module.css";
import type { ComposerTool, ComposerToolsProps } from "./toolsProps";
import type { ToolsPanel } from "./useMorphingComposerTools";
import { useToolsMotion } from "./useToolsMotion";

/** Starting a camera costs frames, so it waits until the surface has widened. */
const CAMERA_DELAY_MS = 450;

/** Without its facility a tool goes to the system's picker. Scanning has one inside its panel. */
function opensPanel(tool: ComposerTool): tool is ToolsPanel {
  // Both conditions are read at the moment of the press. If the library is unavailable or the
  // folder name is still null, the choice goes to the host instead.
  if (tool === "photos") return photoLibraryAvailable() && photoFolderName.getSnapshot() !== null;
  return tool === "scan" || (tool === "camera" && liveCameraAvailable());
}

interface ChosenPanelProps extends ComposerToolsProps {
  panel: ToolsPanel;
  open: boolean;
  /**
   * Owned by the layer and not by the panel, so the pages outlive a remount of the panel.
   */
  scan: ScannedPages;
  onBack(): void;
}

function ChosenPanel({ panel, open, scan, onBack, ...host }: ChosenPanelProps) {
  const { controller, mediaRoom, onChoose } = host;
  // Photos are drawn at once, while camera and scan stay empty for the first 450 ms. The panel is
  // keyed by its name, so going from camera to scan mounts it afresh and starts a new wait.
  const [due, setDue] = useState(panel === "photos");
  useEffect(() => systemTimers.after(CAMERA_DELAY_MS, () => setDue(true)), []);
  if (!due) return null;

  // As active follows the target, a panel is told to stop as soon as closing begins, though it
  // stays mounted while the surface shrinks.
  const common = {
    active: open,
    onImport: host.onGalleryImport,
    onImported: controller.close,
    onBack,
  };
  if (panel === "photos") {
    return (
      <ComposerPhotoGallery
        {...common}
        room={mediaRoom}
        selectionKey={host.selectionKey}
        onSystemPicker={() => onChoose("photos")}
      />
    );
  }
  // Shared by the scan and camera panels: both hand over to the host as the camera tool.
  const onSystemCamera = () => onChoose("camera");
  return panel === "scan" ? (
    <ComposerScanPanel {...common} scan={scan} room={mediaRoom} onSystemCamera={onSystemCamera} />
  ) : (
    <ComposerCameraPanel
      {...common}
      room={mediaRoom}
      onSystemCamera={onSystemCamera}
      onScan={() => controller.panel.set("scan")}
    />
  );
}

/** The surface with its menu or a panel, from the moment the tools open until they have shrunk back. */
export function ToolsLayer(props: ComposerToolsProps) {
  const { controller, topInset } = props;
  const { strings } = useAppLanguage();
  const colors = getNativeMenuColors(useThemeMode());
  const open = useStore(controller.state, ({ target }) => target === "tools");
  const panel = useStore(controller.panel);
  // The initializer runs once per mount, so a later change of the selection key doesn't replace
  // the pages already collected.
  const [scan] = useState(() => scannedPages(props.selectionKey));
  // On the scan panel the next step is handed to scan.leave, which decides when to run it;
  // elsewhere it runs immediately.
  const leave = (then: () => void) => (panel === "scan" ? scan.leave(then) : then());
  const toMenu = () => leave(() => controller.panel.set(null));
  const close = () => leave(controller.close);
  const menu = useRef<HTMLDivElement>(null);
  const tools = offeredTools(props.offers);
  const sizes = toolsSizes(useStore(frameSize), useStore(fontScale), tools.length);
  // The computed height serves until the menu has been measured. It must come after the spread
  // sizes below, or the estimate would override the measurement.
  const menuHeight = useLaidOutHeight(menu) ?? sizes.menuHeight;
  const { moveSurface, fadeMenu, fadePanel } = useToolsMotion({
    ...sizes,
    menuHeight,
    controller,
    topInset,
    panelShown: panel !== null,
  });

  // Returning from a panel puts the focus on the menu's first button. The open check keeps this
  // from happening when the panel is cleared during closing.
  useOnChange(panel, () => {
    if (open && panel === null) focusUnlessTyping(menu.current?.querySelector("button"));
  });

  // Going back takes two steps from a panel, first to the menu and then out, whereas the scrim
  // closes directly. Row keys are handled just while the menu is showing, since it is inert
  // beneath a panel.
  return (
    <Layer
      leaving={!open}
      aria-label={strings.tools}
      onBack={panel ? toMenu : close}
      onKey={(event) => !panel && menu.current && moveBetweenRows(menu.current, event)}
      testID="composer-morphing-tools"
    >
      <Scrim label={strings.close} onPress={close} testID="composer-tools-outside" />
      <div
        ref={moveSurface}
        className={styles.surface}
        style={css({
          backgroundColor: colors.background,
          "--menu-label": colors.label,
          "--menu-danger": colors.danger,
          "--menu-well": colors.iconBackground,
        })}
        data-testid="composer-tools-surface"
      >
        <div ref={fadeMenu} className={styles.menuLayer} inert={panel !== null}>
          <MorphToolsMenu
            ref={menu}
            tools={tools}
            width={sizes.menuWidth}
            scale={sizes.scale}
            onChoose={(tool) => (opensPanel(tool) ? controller.panel.set(tool) : props.onChoose(tool))}
          />
        </div>
        {panel && (
          <div ref={fadePanel} className={classes(styles.panelLayer, panel !== "photos" && styles.dark)}>
            <ChosenPanel key={panel} {...props} {...{ panel, open, scan }} onBack={toMenu} />
          </div>
        )}
      </div>
    </Layer>
  );
}
