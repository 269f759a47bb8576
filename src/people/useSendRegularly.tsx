/*
 * Pairs a button's action with the dialog that it opens, both sharing one open state. The caller
 * has to render `dialog` as well as offer `action`, or a click shows nothing. While closed,
 * `dialog` is false, so the dialog is unmounted and starts afresh at the next opening.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import type { Action } from "@/kit/actions/Actions";
import type { RegularList } from "./regular-lists/regular-lists";

const RegularListDialog = whenWanted(async () => (await import("./regular-lists/RegularListDialog")).RegularListDialog);

/** Has a list of the workspace e-mailed to teammates every day or week. */
export function useSendRegularly(eventId: string, kind: RegularList) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const [isOpen, setOpen] = useState(false);
  const action: Action = {
    label: t("button"),
    startIcon: "send",
    walkthroughId: "em-send-regularly",
    onClick: () => setOpen(true),
  };
  return {
    action,
    dialog: isOpen && <RegularListDialog eventId={eventId} kind={kind} onClose={() => setOpen(false)} />,
  };
}
