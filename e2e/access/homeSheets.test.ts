/*
 * Walks the sheets that open over the home: the Recycle Bin with its menu, reader and selection,
 * and the drawer with its sections. Layers are opened one over another and left in the reverse
 * order, one Escape for each, and every time the focus must be back on the control that opened the
 * layer.
 */
import { walk } from "./walker.ts";

walk("the Recycle Bin", async ({ page, find, press, stop, leave }) => {
  const row = find("button", /^Names for the cat/);
  await press("button", "Filter conversations");
  await press("menuitem", "Recycle Bin");
  await row.waitFor();
  await stop("Recycle Bin", find("dialog", "Recycle Bin"));
  await press("button", "Order");
  await stop("menu over a sheet", page.getByTestId("context-menu"));
  await leave("menu over a sheet", find("button", "Order"));
  await row.click();
  await page.getByTestId("trash-reader").getByText("Biscuit?").waitFor();
  await stop("deleted conversation", find("button", "Back"));
  await leave("deleted conversation", row);
  await press("button", "Select");
  await press("checkbox", /^Names for the cat/);
  await stop("Recycle Bin's selection", find("checkbox", /^Names for the cat/));
  await leave("Recycle Bin's selection", row);
  await leave("Recycle Bin", find("button", "Filter conversations"));
});

walk("the drawer", async ({ page, find, press, stop, leave }) => {
  await press("button", "Open personal space");
  // The focus is expected on a direct child of the dialog and not on the dialog itself.
  await stop("drawer", find("dialog", "Profile").locator("> *"));
  for (const section of ["Integrations", "Storage"]) {
    // The button's name goes on after the section's, so the pattern ends with the full stop:
    // "Storage" gives `^Storage\.`, which a name such as "Storage choice" would not meet.
    const destination = new RegExp(`^${section}\\.`);
    await press("button", destination);
    await stop(section, find("heading", section));
    if (section === "Integrations") {
      await press("button", "Camera, Open Settings");
      await stop("where a permission is kept", find("alertdialog"));
      await leave("where a permission is kept", find("button", "Camera, Open Settings"));
    }
    await leave(section, find("button", destination));
  }
  await press("button", /^Settings\./);
  await stop("settings", find("heading", "Settings"));
  await page.getByTestId("font-option-lora").click();
  await stop("settings with a change", page.getByTestId("font-option-lora"));
  await leave("settings", find("button", /^Settings\./));
  await leave("drawer", find("button", "Open personal space"));
});
