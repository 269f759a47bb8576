import { useTranslation } from "react-i18next";
import { useConfirm, type ConfirmRequest } from "./useConfirm";

export function useUnpublishedWarning(): ConfirmRequest {
  const { t } = useTranslation("events");
  return {
    title: t("unpublishedWarning.title"),
    message: t("unpublishedWarning.message"),
    confirmLabel: t("common:ok"),
  };
}

/** Runs an action on an event, asking first when the event is not published. The screen places `dialog`. */
export function useUnpublishedEventGuard(isUnpublished: boolean) {
  const warning = useUnpublishedWarning();
  const { confirm, dialog } = useConfirm();
  async function run(action: () => unknown): Promise<void> {
    if (!isUnpublished || (await confirm(warning))) await action();
  }
  return { run, dialog };
}
