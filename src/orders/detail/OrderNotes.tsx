/*
 * Lists an order's notes and lets a user with the right add, edit and remove them. One form serves
 * both adding and editing, and the `edited` state decides whether it is open and for which note.
 * Saving and removing are two writes that refresh the same data of the order, and removing asks
 * for confirmation first.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { TextAreaField } from "@/kit/form/fields";
import { notesOf, type OrderNote } from "./order";
import { orderQuery, removeOrderNote, saveOrderNote, touchedBy, type OrderRef } from "../order-service";
import { PanelList, PanelSection } from "./PanelSection";

export function OrderNotes({ order, notes, mayWrite }: { order: OrderRef; notes: OrderNote[]; mayWrite: boolean }) {
  const { t } = useTranslation("orders", { keyPrefix: "notes" });
  const format = useFormat();
  // Holds three cases: undefined means no form, {} a form for a new note, and a note the form for
  // editing that one. The last two are told apart by the `id`, which {} lacks.
  const [edited, setEdited] = useState<Partial<OrderNote>>();
  const save = useWrite({
    // For a new note `edited.id` is undefined, and that is what saveOrderNote receives in its
    // place. Blanks around the text are cut off here, not in the form.
    write: ({ note }: { note: string }, attempt) => saveOrderNote(order, edited?.id, note.trim(), attempt),
    refreshes: touchedBy(order),
    success: t(edited?.id ? "successUpdated" : "successAdded"),
  });
  // `remove.start` in the row menu sets this off with the note's id, and `remove.dialog` must stay
  // in the markup below for the question to appear.
  const remove = useWrite({
    write: (noteId: string) => removeOrderNote(order, noteId),
    refreshes: touchedBy(order),
    success: t("successRemoved"),
    confirm: { title: t("deleteTitle"), message: t("deleteMessage"), confirmLabel: t("delete"), tone: "danger" },
  });

  // A note without an `id` is shown as text only: it has no menu, since editing and removing go by
  // the id, and no line on author and time, and its place in the list serves as its key. The
  // draft's place includes order and note, so order 12 keeps order-note/12/5 for its note 5 apart
  // from order-note/12/ for a new one.
  return (
    <PanelSection
      title={t("title")}
      action={
        mayWrite && (
          <Button variant="tertiary" size="sm" onClick={() => setEdited({})}>
            {t("addNote")}
          </Button>
        )
      }
    >
      {notes.length ? (
        <PanelList>
          {notes.map((note, place) => (
            <li key={note.id || place}>
              <div className="tw:min-w-0 tw:grow tw:wrap-anywhere tw:whitespace-pre-line">
                {note.note}
                {note.id && (
                  <div className="tw:text-xs tw:text-ink-faint">
                    {note.createdBy && `${t("by", { name: note.createdBy })} · `}
                    {format.moment(note.createdAt)}
                  </div>
                )}
              </div>
              {note.id && (
                <div className="tw:-my-1 tw:-mr-1.5">
                  <RowMenu
                    name={t("noteLabel")}
                    actions={[
                      mayWrite && { label: t("editTitle"), onClick: () => setEdited(note) },
                      mayWrite && { label: t("delete"), variant: "danger", onClick: () => remove.start(note.id) },
                    ]}
                  />
                </div>
              )}
            </li>
          ))}
        </PanelList>
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t("none")}</p>
      )}
      {edited && (
        <FormDialog
          size="sm"
          title={t(edited.id ? "editTitle" : "addTitle")}
          draftPlace={`order-note/${order.orderId}/${edited.id ?? ""}`}
          initialValues={{ note: edited.note ?? "" }}
          now={asListed({ ...orderQuery(order), select: notesOf }, edited, ({ note }) => ({ note }))}
          onSubmit={save}
          onClose={() => setEdited(undefined)}
        >
          <TextAreaField
            name="note"
            label={t("noteLabel")}
            placeholder={t("notePlaceholder")}
            required={t("noteRequired")}
            isFirst
          />
        </FormDialog>
      )}
      {remove.dialog}
    </PanelSection>
  );
}
