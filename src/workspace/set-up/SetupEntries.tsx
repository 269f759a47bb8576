/*
 * Builds the menu's entries from what the user may do and whether the workspace is live, and
 * reports the chosen part to the caller.
 */
import { useTranslation } from "react-i18next";
import { MenuEntry } from "@/kit/actions/Menu";
import { isWorkspaceLive } from "../workspace-mode";
import type { SetupMenuProps, SetupPart } from "./SetupMenu";
import { useEventTypes } from "./useEventTypes";

/** The parts of the set-up that this user has a say in. */
export function SetupEntries({ runsEvent, hasProfile, onOpen }: SetupMenuProps) {
  const { t } = useTranslation(["eventOps", "eventSetupCopy", "eventEmailLook"]);
  const types = useEventTypes();
  const entries: [SetupPart, string | false][] = [
    ["type", runsEvent && t("setupMenu.eventType", { types })],
    ["goals", runsEvent && t("setupMenu.goals")],
    ["sections", t("setupMenu.sections")],
    ["role", hasProfile && t("setupMenu.role")],
    ["copy", runsEvent && isWorkspaceLive && t("eventSetupCopy:menu")],
    ["emailLook", runsEvent && isWorkspaceLive && t("eventEmailLook:menu")],
    ["skills", runsEvent && isWorkspaceLive && t("setupMenu.orinSkills")],
  ];
  // A part ruled out has false for its text, which React renders as nothing. Somebody with a
  // profile who doesn't run the event sees sections and role.
  return entries.map(
    ([part, text]) =>
      text && (
        <MenuEntry key={part} onClick={() => onOpen(part)}>
          {text}
        </MenuEntry>
      ),
  );
}
