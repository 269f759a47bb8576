import { Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Menu } from "@/kit/actions/Menu";
import { Caret } from "@/kit/icons/Caret";
import { Icon } from "@/kit/icons/Icon";

// The menu stands on every page of the workspace, and few open it. They come as soon as somebody points at it.
const SetupEntries = whenWanted(
  async () => (await import("./SetupEntries")).SetupEntries,
  ["eventSetupCopy", "eventEmailLook"],
);

/** What the set-up menu opens. */
export type SetupPart = "type" | "goals" | "sections" | "role" | "copy" | "emailLook" | "skills";

export interface SetupMenuProps {
  /** They may change what all see alike. */
  runsEvent: boolean;
  /** They have choices of their own. */
  hasProfile: boolean;
  onOpen: (part: SetupPart) => void;
}

export function SetupMenu(props: SetupMenuProps) {
  const { t } = useTranslation("eventOps");
  const [isOpen, setOpen] = useState(false);
  const prepare = () => void SetupEntries.prepare().catch(() => {});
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
          onPointerEnter={prepare}
          onFocus={prepare}
        >
          {t("setupMenu.button")}
        </Button>
      }
    >
      <Suspense>
        <SetupEntries
          {...props}
          waiting={<span className="tw:px-2.5 tw:py-1.5 tw:text-ink-soft">{t("common.loading")}</span>}
        />
      </Suspense>
    </Menu>
  );
}
