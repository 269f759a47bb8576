/*
 * Shows those who may manage the workspace a button that opens the message dialog in its show-day
 * form. The dialog is mounted only while open, so its own state ends with each closing.
 */
import { lazy, Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { useWorkspace } from "@/workspace/useWorkspace";

/**
 * `lazy` expects a default export, so the named one is wrapped as such.
 */
const ComposeDialog = lazy(async () => ({ default: (await import("./messages/ComposeDialog")).ComposeDialog }));

/** While the show runs: writes to the event's people, with the messages that are needed quickly. Needs "eventMessaging". */
export function MessagePeopleButton() {
  const { t } = useTranslation("eventMessaging");
  const { canManage } = useWorkspace();
  const [isOpen, setOpen] = useState(false);
  // Has to stay below the hooks, which React needs in the same order on each render.
  if (!canManage) return null;
  return (
    <>
      <Button
        variant="tertiary"
        startIcon={<Icon name="send" />}
        data-walkthrough="em-sd-message"
        onClick={() => setOpen(true)}
      >
        {t("showDay.messagePeople")}
      </Button>
      {isOpen && (
        <Suspense>
          <ComposeDialog isShowDay onClose={() => setOpen(false)} />
        </Suspense>
      )}
    </>
  );
}
