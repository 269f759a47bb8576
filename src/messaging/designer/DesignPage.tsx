/*
 * Loads one design, or starts a blank one, and edits its name and document in a form. `DesignPage`
 * finds the row in the brand's list, reads the whole design and reduces it to a `DesignInput`;
 * `DesignForm` saves that, and `DocumentField` connects the block editor to the form's value.
 * Whether the input has an `id` decides between changing a design and creating one, and the
 * confirmation and the way on afterwards depend on it too.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { parse } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { PendingUploads } from "@/kernel/uploads/useUpload";
import { TextField } from "@/kit/form/TextField";
import { useField } from "@/kit/form/useForm";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { hasOwnBlocks, type EmailDesignDocument } from "../design-document";
import { useMessagingPaths } from "../hub/design-editor-slot";
import { collectDesignIssues } from "../design-issues";
import { saveDesign, useWholeDesign, WholeDesign, type DesignInput } from "./design-service";
import { DesignEditor } from "./DesignEditor";
import { messagingPath, useDesignList } from "../hub/messaging-api";
import type { MessagingDesign } from "../hub/messaging-records";
import { useMessagingScope } from "../use-messaging-access";

/**
 * The page compares with this very object to choose its title, so it has to be handed on without
 * being copied.
 */
const BLANK: DesignInput = { name: "", designDocument: null };
/**
 * Keeps what the form edits plus `id` and `version`, and leaves the record's other fields out of
 * what is saved.
 */
const inputOf = ({ id, version, name, designDocument }: MessagingDesign): DesignInput => ({
  id,
  version,
  name,
  designDocument,
});

function DocumentField({ brandId }: { brandId: string }) {
  const { t } = useTranslation("emailDesigner");
  const { event } = useMessagingScope();
  // One set for the component's lifetime, shared through `PendingUploads`. Changing it causes no
  // render; the check below reads its size at the moment it runs.
  const [uploads] = useState(() => new Set<object>());
  // The first failing check gives the message: running uploads, then a missing body, then the
  // first issue of level “error”. Two warnings and one error thus report the error, while warnings
  // alone let the form pass.
  const { value, set, error } = useField<EmailDesignDocument | null>("designDocument", (document) => {
    if (uploads.size) return t("common:form.stillUploading");
    if (!hasOwnBlocks(document)) return t("empty.designBody");
    const fault = collectDesignIssues(document).find(({ level }) => level === "error");
    return fault && t(`issues.${fault.code}`);
  });
  return (
    <div data-field-name="designDocument" className="tw:flex tw:flex-col tw:gap-3">
      {error && (
        <Callout role="alert" iconName="error-circle">
          {error}
        </Callout>
      )}
      <PendingUploads value={uploads}>
        <DesignEditor mode="design" brandId={brandId} eventId={event?.id} value={value} onChange={set} />
      </PendingUploads>
    </div>
  );
}

interface DesignFormProps {
  brandId: string;
  design: DesignInput;
  /** Who saved the design last. */
  who: string | undefined;
  listPath: string;
}

function DesignForm({ brandId, design, who, listPath }: DesignFormProps) {
  const { t } = useTranslation("messaging");
  const goOn = useGoOn();
  const save = useWrite({
    write: (input: DesignInput, attempt) => saveDesign(brandId, input, attempt),
    refreshes: { path: messagingPath(brandId) },
    // Saving over an existing design asks first. A new one has no `id` and gets no dialog.
    confirm: ({ id }) =>
      id
        ? { title: t("designs.saveTitle"), message: t("designs.saveMessage"), confirmLabel: t("designs.save") }
        : undefined,
    success: t("designs.saved"),
    failure: t("designs.saveFailed"),
    // Looks at the `id` that was sent, not at the saved record: an existing design stays open, and
    // a new one goes on to the list.
    onSuccess: (_saved, { id }) => id || goOn(listPath),
  });
  // `valuesOf` sends a stored copy through the same `inputOf` as the initial values, so that both
  // have the same fields.
  return (
    <>
      <Form
        initialValues={design}
        valuesOf={(copy) => inputOf(parse(WholeDesign, copy))}
        conflictTexts={{
          message: t("designs.conflict", { who: who || t("common.aTeammate") }),
          keepMine: t("templateEditor.keepMine"),
        }}
        onSubmit={save}
      >
        {({ isDirty }) => (
          <>
            <div className="tw:flex tw:flex-wrap tw:items-end tw:justify-between tw:gap-3">
              <div className="tw:w-full tw:max-w-md">
                <TextField name="name" label={t("designs.name")} maxLength={120} required />
              </div>
              {/* A copy can be kept as it is. */}
              {!design.id && design.designDocument && !isDirty && <SubmitButton>{t("designs.save")}</SubmitButton>}
            </div>
            <DocumentField brandId={brandId} />
            <p className="tw:text-sm tw:text-ink-soft">{t("designs.brandKitNote")}</p>
            <SaveBar saveLabel={t("designs.save")} />
          </>
        )}
      </Form>
      {save.dialog}
    </>
  );
}

/** A new design, one of the brand's own, or a copy of a ready-made one. */
export function DesignPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "designs" });
  const { designId } = useParams();
  const listPath = `${useMessagingPaths(brandId).basePath}/designs`;
  const designs = useDesignList(brandId);
  const listed = useOpenRow(designs.data, designId);
  const whole = useWholeDesign(brandId, listed);
  const found = whole.data;
  // Until the row is found, the state to show is the list's; after that it is the read of the
  // whole design.
  const reading: Loadable<unknown> = listed ? whole : designs;
  // A ready-made design gives just its name and document. Without `id` and `version`, saving
  // creates a new design and leaves the original alone.
  const stored =
    found?.source === "starter"
      ? { name: t("copyName", { name: found.name }), designDocument: found.designDocument }
      : found && inputOf(found);
  // “new” is taken before any lookup, so the blank form needn't wait for the list.
  const design = designId === "new" ? BLANK : stored;
  return (
    <DashboardSectionShell
      title={design === BLANK ? t("newTitle") : (design?.name ?? t("panelLabel"))}
      subtitle={t("editorSubtitle")}
      back={{ to: listPath, label: t("back") }}
    >
      {design ? (
        <DesignForm brandId={brandId} design={design} who={found?.updatedBy?.name} listPath={listPath} />
      ) : (
        <LoadState of={reading} isEmpty={() => false} failedTitle={t("loadFailed")}>
          {() => <EmptyState title={t("notFound")} />}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}
