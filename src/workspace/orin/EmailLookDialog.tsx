/*
 * Loads the look of an event's emails once the dialog is open, and shows a loading bar, an error
 * with a retry, or the editor. The editor reports unsaved changes to the guard, and closing from
 * the editor or from the modal goes through that same guard, which can ask before anything is
 * discarded.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { emailLookWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useGuardedClose } from "../useGuardedClose";
import { emailLanguageOf, emailLookQuery } from "./email-look";
import { EmailLookEditor } from "./EmailLookEditor";

interface EmailLookDialogProps {
  eventId: string;
  isOpen: boolean;
  mayEdit: boolean;
  onClose: () => void;
}

/** How the emails look that the workspace sends for an event, in the words of the interface's language. */
export function EmailLookDialog({ eventId, isOpen, mayEdit, onClose }: EmailLookDialogProps) {
  const { t } = useTranslation("eventEmailLook");
  const language = emailLanguageOf(useLocale());
  // Spreading the query first lets `enabled` have the last word, so a closed dialog asks for
  // nothing.
  const look = useQuery({ ...emailLookQuery(eventId, language), enabled: isOpen });
  const guard = useGuardedClose(onClose, {
    title: t("discard.title"),
    message: t("discard.body"),
    confirmLabel: t("discard.confirm"),
    cancelLabel: t("discard.cancel"),
  });
  // The walkthrough waits for the data, because until then there is no editor on the screen to
  // explain.
  useWalkthrough(emailLookWalkthrough, { enabled: isOpen && !!look.data });

  function content() {
    // Data is looked at before the error: when a later reading fails, the query keeps what it had,
    // and the editor stays in place with what was typed.
    if (look.data)
      return (
        <EmailLookEditor
          eventId={eventId}
          look={look.data}
          language={language}
          mayEdit={mayEdit}
          onClose={guard.close}
          onUnsaved={guard.onUnsaved}
        />
      );
    if (!look.isError) return <LoadingBar title={t("state.loading")} />;
    return (
      <EmptyState
        iconName="warning"
        title={t("state.errorTitle")}
        description={t("state.errorBody")}
        actions={
          <Button variant="tertiary" isLoading={look.isFetching} onClick={() => void look.refetch()}>
            {t("actions.retry")}
          </Button>
        }
      />
    );
  }

  // A click beside the dialog doesn't close it. The guard's question is handed to the modal, so
  // without `additionalContent` it would have no place to appear.
  return (
    <BaseModal
      isOpen={isOpen}
      destroyOnClose
      size="xl"
      title={t("title")}
      shouldCloseOnOverlayClick={false}
      onClose={guard.close}
      additionalContent={guard.question}
    >
      {content()}
    </BaseModal>
  );
}
