/*
 * Shows one person's needs as cards and offers what can be done with each document. The drawer has
 * two faces: the list of needs, or the form for adding a document to the need that was picked.
 * Existing documents are handled by a separate component in each card, which accepts, sends back,
 * downloads or removes. All of these writes come from the same actions hook, called with the
 * person.
 */
import { useState } from "react";
import { fileAddress } from "@/kernel/api/file-address";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DateField } from "@/kit/form/fields";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { useStaffDocumentsLabels } from "../useStaffDocumentsLabels";
import { ChosenFileField } from "../ChosenFileField";
import { closeOnConflict } from "../contracts/close-on-conflict";
import { lacksDocument, type DocumentNeed, type StaffDocument, type StaffPerson } from "./staff-documents";
import { useStaffDocumentActions, type GivenDocument } from "./useStaffDocumentActions";

/**
 * `person` is read straight from the prop and not copied into state, so the cards follow whatever
 * record the parent passes.
 */
interface PersonDocumentsDrawerProps {
  person: StaffPerson;
  onClose: () => void;
}

/** What one person needs for their shifts, and how far they have it. */
export function PersonDocumentsDrawer({ person, onClose }: PersonDocumentsDrawerProps) {
  const { t, dateLabel, needLabel } = useStaffDocumentsLabels();
  const { add } = useStaffDocumentActions(person);
  // The need that a document is being added to; undefined means the list is showing. It is the
  // need as it was when the button was pressed.
  const [added, setAdded] = useState<DocumentNeed>();

  // Takes the place of the list, so the two dialogs are never rendered together. Closing the form
  // clears `added` and leads back to the list; it doesn't call the drawer's own `onClose`. This
  // return has to stay below the hooks, which must run in the same order on each render.
  if (added)
    return (
      <FormDialog<GivenDocument>
        title={t("documents.addTitle", { title: added.title, name: person.name })}
        submitLabel={t("documents.add")}
        draftName={false}
        initialValues={{ file: null, expiresOn: "" }}
        onSubmit={(given) => add({ ...given, need: added })}
        onClose={() => setAdded(undefined)}
      >
        <ChosenFileField name="file" label={t("documents.file")} />
        <DateField name="expiresOn" label={t("documents.expires")} hint={t("documents.expiresHint")} />
      </FormDialog>
    );

  // Each need is judged twice, once for having a document and once by `lacksDocument`, so the
  // actions for a document and the button for adding one don't exclude each other. With neither,
  // the row is empty and hidden by its style.
  return (
    <BaseModal
      isOpen
      title={t("documents.title", { name: person.name })}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("actions.close")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        {person.needs.map((need) => {
          const { requirementId, title, state, firstDay, document } = need;
          // Worked out even when there is no document, in which case it reads as no expiry; the
          // line below keeps that text from being shown.
          const expiry = document?.expiresOn
            ? t("documents.expiresOn", { day: dateLabel(document.expiresOn) })
            : t("documents.noExpiry");
          // The first day is always there, the expiry only beside a document. Without one the
          // second entry is undefined and is filtered out before joining, so no separator is left
          // hanging.
          const facts = [t("documents.firstDay", { day: dateLabel(firstDay) }), document && expiry];
          return (
            <SurfaceCard
              key={requirementId}
              className="tw:flex tw:flex-col tw:gap-2 tw:px-4 tw:py-3 tw:md:px-4 tw:md:py-3"
            >
              <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
                <span className="tw:font-medium tw:wrap-anywhere">{title}</span>
                <StatusBadge size="small" status={state} text={needLabel(state)} exceptions={{ expired: "danger" }} />
              </div>
              <p className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</p>
              {document?.rejectedReason && <p className="tw:wrap-anywhere">{document.rejectedReason}</p>}
              <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
                {document && <DocumentActions document={document} title={title} person={person} />}
                {lacksDocument(need) && (
                  <Button size="sm" variant="tertiary" onClick={() => setAdded(need)}>
                    {t("documents.addOne")}
                  </Button>
                )}
              </div>
            </SurfaceCard>
          );
        })}
      </div>
    </BaseModal>
  );
}

/**
 * `title` is that of the need, used to name the document in the dialogs; `person` is what the
 * actions hook is called with.
 */
interface DocumentActionsProps {
  document: StaffDocument;
  title: string;
  person: StaffPerson;
}

/**
 * The status decides on the first two buttons: a received document can be accepted or sent back, a
 * rejected one neither, and any other can only be sent back. Removing is offered in every state.
 */
function DocumentActions({ document, title, person }: DocumentActionsProps) {
  const { t } = useStaffDocumentsLabels();
  const { accept, sendBack, remove } = useStaffDocumentActions(person);
  /** As it was when the dialog opened: a colleague may have accepted it since. */
  const [sentBack, setSentBack] = useState<StaffDocument>();
  // The download button depends on this value and is left out when it is empty.
  const address = fileAddress(document.url);
  // The file opens in a new tab that gets no handle on this page and no referrer. The reason
  // dialog works on `sentBack` and not on the current prop, and a failed write is handed to
  // `closeOnConflict`.
  return (
    <>
      {document.status === "received" && (
        <Button size="sm" data-confirms isLoading={accept.isPending} onClick={() => accept.start(document)}>
          {t("person.accept")}
        </Button>
      )}
      {document.status !== "rejected" && (
        <Button size="sm" variant="tertiary" onClick={() => setSentBack(document)}>
          {t("person.sendBack")}
        </Button>
      )}
      {address && (
        <Button size="sm" variant="tertiary" onClick={() => void window.open(address, "_blank", "noopener,noreferrer")}>
          {t("actions.download")}
        </Button>
      )}
      <Button
        size="sm"
        variant="tertiary"
        isLoading={remove.isPending}
        onClick={() => remove.start({ document, title })}
      >
        {t("actions.remove")}
      </Button>
      {remove.dialog}
      {sentBack && (
        <ReasonDialog
          title={t("person.sendBackTitle", { title })}
          label={t("person.sendBackReason")}
          confirmLabel={t("person.sendBack")}
          onConfirm={(reason) => sendBack({ document: sentBack, reason }).catch(closeOnConflict)}
          onClose={() => setSentBack(undefined)}
        />
      )}
    </>
  );
}
