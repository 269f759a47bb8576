import { useState, type SubmitEvent } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button, type ButtonVariant } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { Textarea } from "@/kit/inputs/Textarea";
import type { NoteAction } from "./event-notes";

const FORM = "noteActionForm";

const actions: Record<
  NoteAction,
  { title: string; button?: { text: string; icon: IconName; variant?: ButtonVariant } }
> = {
  create: { title: "createNote", button: { text: "createNote", icon: "plus" } },
  edit: { title: "editNote", button: { text: "updateNote", icon: "save" } },
  view: { title: "viewNote" },
  delete: { title: "deleteNote", button: { text: "deleteNote", icon: "trash", variant: "secondary" } },
};

interface EventNoteActionDialogProps {
  actionType?: NoteAction;
  data?: { note?: string };
  loading?: boolean;
  onSubmit?: (values: { note: string }) => void;
  onClose?: () => void;
}

export function EventNoteActionDialog({
  actionType = "create",
  data,
  loading = false,
  onSubmit,
  onClose,
}: EventNoteActionDialogProps) {
  const { t } = useTranslation("events");
  const [note, setNote] = useState(data?.note ?? "");
  const [wasTried, setWasTried] = useState(false);
  const { title, button } = actions[actionType];
  const isWriting = actionType === "create" || actionType === "edit";
  const close = () => !loading && onClose?.();

  function submit(event: SubmitEvent) {
    event.preventDefault();
    setWasTried(true);
    if (!isWriting || note.trim()) onSubmit?.({ note: note.trim() });
  }

  return (
    <BaseModal
      isOpen
      size="sm"
      title={t(`supportNotes.${title}`)}
      onClose={close}
      shouldCloseOnOverlayClick={!isWriting}
      actions={
        button ? (
          <Button
            type="submit"
            form={FORM}
            variant={button.variant}
            isLoading={loading}
            startIcon={<Icon name={button.icon} />}
          >
            {t(`supportNotes.${button.text}`)}
          </Button>
        ) : (
          <Button variant="tertiary" onClick={close}>
            {t("common:close")}
          </Button>
        )
      }
    >
      <form id={FORM} noValidate onSubmit={submit} className="tw:flex tw:flex-col tw:gap-3">
        {actionType === "delete" && <p className="tw:text-ink-soft">{t("supportNotes.deleteConfirmation")}</p>}
        {isWriting ? (
          <FormControl
            required
            label={t("supportNotes.noteLabel")}
            htmlFor={`${FORM}-note`}
            error={wasTried && !note.trim() && t("common:required")}
          >
            <Textarea
              id={`${FORM}-note`}
              data-autofocus
              autoResize
              rows={5}
              placeholder={t("supportNotes.notePlaceholder")}
              value={note}
              onChange={({ target }) => setNote(target.value)}
            />
          </FormControl>
        ) : (
          <p className="tw:rounded-control tw:bg-canvas tw:p-3 tw:whitespace-pre-line tw:wrap-anywhere">{note}</p>
        )}
      </form>
    </BaseModal>
  );
}
