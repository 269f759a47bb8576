/*
 * Shows a closed card whose button only opens a question; the request goes out once that is
 * confirmed. One flag holds whether the question is open. The pending state of the write disables
 * the button and marks the dialog as loading, and its outcome decides whether the question closes.
 */
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";

interface Props {
  /** The API's path of the widgets. */
  path: string;
  widgetId: string;
  texts: Record<
    "title" | "warning" | "rotate" | "modalTitle" | "modalBody" | "modalWarning" | "confirm" | "done" | "failed",
    string
  >;
  /** Else the question stays, to be tried again. */
  closesOnFailure?: boolean;
}

/** Gives a widget another key, after which the snippets with the old one do nothing any more. */
export function RotateKeyCard({ path, widgetId, texts, closesOnFailure }: Props) {
  const [isAsking, setAsking] = useState(false);
  // The address alone says which widget is meant, so the body is empty. The new key isn't taken
  // from the answer here.
  const rotate = useWrite({
    write: (_: void, attempt) => apiClient.post(`${path}/${widgetId}/rotate-key`, {}, attempt),
    refreshes: { path },
    success: texts.done,
    failure: texts.failed,
  });
  // Serves cancelling and success, and failure only with `closesOnFailure`. Otherwise an empty
  // handler takes the rejection, which would else go unhandled, and the question stays open.
  const close = () => setAsking(false);
  return (
    <CollapsibleCard title={texts.title} closed contentClassName="tw:flex tw:flex-col tw:gap-4">
      <Callout iconName="warning">{texts.warning}</Callout>
      <Button variant="tertiary" fitContent disabled={rotate.isPending} onClick={() => setAsking(true)}>
        {texts.rotate}
      </Button>
      <ConfirmModal
        isOpen={isAsking}
        tone="danger"
        title={texts.modalTitle}
        confirmLabel={texts.confirm}
        isLoading={rotate.isPending}
        onConfirm={() => void rotate().then(close, closesOnFailure ? close : () => {})}
        onClose={close}
      >
        <p className="tw:mb-3">{texts.modalBody}</p>
        <Callout role="alert" iconName="warning">
          {texts.modalWarning}
        </Callout>
      </ConfirmModal>
    </CollapsibleCard>
  );
}
