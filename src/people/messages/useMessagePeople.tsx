import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import type { Action } from "@/kit/actions/Actions";

const ComposeDialog = whenWanted(async () => (await import("./ComposeDialog")).ComposeDialog);

/** While the show runs: writes to the event's people, with the messages that are needed quickly. Needs "eventMessaging". */
export function useMessagePeople() {
  const { t } = useTranslation("eventMessaging");
  const [isOpen, setOpen] = useState(false);
  const action: Action = {
    label: t("showDay.messagePeople"),
    startIcon: "send",
    walkthroughId: "em-sd-message",
    onClick: () => setOpen(true),
  };
  return { action, dialog: isOpen && <ComposeDialog isShowDay onClose={() => setOpen(false)} /> };
}
