import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Menu, MenuEntry } from "@/kit/actions/Menu";
import { Caret } from "@/kit/icons/Caret";
import { Icon } from "@/kit/icons/Icon";
import { isWorkspaceLive } from "../workspace-mode";
import { useEventTypes } from "./useEventTypes";

/** What the set-up menu opens. */
export type SetupPart = "type" | "goals" | "sections" | "role" | "copy" | "emailLook" | "skills";

interface SetupMenuProps {
  /** They may change what all see alike. */
  runsEvent: boolean;
  /** They have choices of their own. */
  hasProfile: boolean;
  onOpen: (part: SetupPart) => void;
}

export function SetupMenu({ runsEvent, hasProfile, onOpen }: SetupMenuProps) {
  const { t } = useTranslation(["eventOps", "eventSetupCopy", "eventEmailLook"]);
  const types = useEventTypes();
  const [isOpen, setOpen] = useState(false);
  const entries: [SetupPart, string | false][] = [
    ["type", runsEvent && t("setupMenu.eventType", { types })],
    ["goals", runsEvent && t("setupMenu.goals")],
    ["sections", t("setupMenu.sections")],
    ["role", hasProfile && t("setupMenu.role")],
    ["copy", runsEvent && isWorkspaceLive && t("eventSetupCopy:menu")],
    ["emailLook", runsEvent && isWorkspaceLive && t("eventEmailLook:menu")],
    ["skills", runsEvent && isWorkspaceLive && t("setupMenu.orinSkills")],
  ];
  return (
    <Menu
      placement="bottom-start"
      onOpenChange={setOpen}
      trigger={
        <Button
          variant="ghost"
          size="sm"
          data-walkthrough="em-setup-menu"
          startIcon={<Icon name="settings" size={16} />}
          endIcon={<Caret isOpen={isOpen} />}
        >
          {t("setupMenu.button")}
        </Button>
      }
    >
      {entries.map(
        ([part, text]) =>
          text && (
            <MenuEntry key={part} onClick={() => onOpen(part)}>
              {text}
            </MenuEntry>
          ),
      )}
    </Menu>
  );
}
