/*
 * Puts the settings screen at its address, without props.
 */
import { SettingsScreen } from "@/profile/SettingsScreen";

export default function SettingsRoute() {
  return <SettingsScreen />;
}
