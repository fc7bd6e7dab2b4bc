import type { ReactNode } from "react";
import { AlertHost } from "@/design/alerts/AlertHost";
import { BannerHost } from "@/design/banner/BannerHost";
import { ContextMenuHost } from "@/design/menus/ContextMenuHost";
import { CalloutHost } from "./callouts/CalloutHost";
import { SheetDepthProvider } from "./sheets/SheetDepth";

/** All that sheets, callouts, menus, banners and alerts need around the screens. Installed once, under the theme. */
export function OverlayHosts({ children }: { children: ReactNode }) {
  return (
    <SheetDepthProvider>
      <CalloutHost>
        <ContextMenuHost>
          {children}
          <BannerHost />
        </ContextMenuHost>
      </CalloutHost>
      <AlertHost />
    </SheetDepthProvider>
  );
}
