/*
 * Shows a button that opens the dialog for sending one kind of list, and passes the event and the
 * kind on to it. The dialog is mounted only while `isOpen` is true, so each opening starts with
 * fresh state.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import type { RegularList } from "./regular-lists/regular-lists";

/**
 * Imported dynamically, so that a page with this button doesn't load the dialog's code along with
 * its own.
 */
const RegularListDialog = whenWanted(async () => (await import("./regular-lists/RegularListDialog")).RegularListDialog);

interface SendRegularlyButtonProps {
  eventId: string;
  kind: RegularList;
  /** "default" beside a section's title. */
  size?: "sm" | "default";
}

/** Has a list of the workspace e-mailed to teammates every day or week. */
export function SendRegularlyButton({ eventId, kind, size = "sm" }: SendRegularlyButtonProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button
        size={size}
        variant="tertiary"
        data-walkthrough="em-send-regularly"
        startIcon={<Icon name="send" size={16} />}
        onClick={() => setOpen(true)}
      >
        {t("button")}
      </Button>
      {isOpen && <RegularListDialog eventId={eventId} kind={kind} onClose={() => setOpen(false)} />}
    </>
  );
}
