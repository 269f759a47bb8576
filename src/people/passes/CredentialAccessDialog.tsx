/*
 * Finds the pass type that stands for one wristband or badge and lets the user edit what it opens.
 * The dialog looks the type up in the event's collection and shows the form, or else a notice that
 * the user may not see it or that no type belongs to it. The form saves through the same
 * collection, so the dialog reads what the form writes.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { notifySuccess } from "@/kernel/store/notices";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useCollection } from "@/workspace/useCollection";
import { passTypes, type PassType } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { PassTypeFields } from "./PassTypeFields";

interface CredentialAccessDialogProps {
  credentialId: string;
  onClose: () => void;
}

/** What a wristband or badge opens: the access of the pass type that it stands for. */
export function CredentialAccessDialog({ credentialId, onClose }: CredentialAccessDialogProps) {
  const { t } = usePassesLabels();
  const list = useCollection(passTypes);
  // Undefined both while the list loads and when no type names this credential. The title has one
  // fallback for the two cases, but the notice about a missing type sits inside the load state and
  // so waits for the list.
  const type = list.rows.find((each) => each.credentialId === credentialId);
  return (
    <BaseModal
      isOpen
      size="lg"
      title={type ? t("credentialAccess.title", { name: type.name }) : t("credentialAccess.titleFallback")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("actions.close")}
        </Button>
      }
    >
      {isForbiddenError(list.error) ? (
        <EmptyState
          iconName="security"
          title={t("credentialAccess.notAvailableTitle")}
          description={t("credentialAccess.notAvailableBody")}
        />
      ) : (
        <LoadState of={list}>
          {() =>
            type ? (
              <AccessForm type={type} />
            ) : (
              <EmptyState
                iconName="ticket"
                title={t("credentialAccess.missingTitle")}
                description={t("credentialAccess.missingBody")}
              />
            )
          }
        </LoadState>
      )}
    </BaseModal>
  );
}

/**
 * A component of its own because its form needs a type that exists, and a hook can't be called
 * just in the branch where one was found.
 */
function AccessForm({ type }: { type: PassType }) {
  const { t } = usePassesLabels();
  const form = useCollection(passTypes).formOf(type);
  return (
    <Form
      {...form}
      aria-label={t("credentialAccess.title", { name: type.name })}
      onSubmit={async (values, submission) => {
        // This handler replaces the one spread in above, so it has to call it itself. The notice
        // waits for the save: if that throws, none is shown. It uses the name from the submitted
        // values, which may differ from that of the type passed in.
        await form.onSubmit(values, submission);
        notifySuccess(t("setup.typeSaved", { name: values.name }));
      }}
    >
      <p className="tw:text-ink-soft">{t("credentialAccess.intro")}</p>
      <PassTypeFields type={type} />
      <SubmitButton>{t("actions.save")}</SubmitButton>
    </Form>
  );
}
