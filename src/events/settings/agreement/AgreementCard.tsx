/*
 * Manages an event's custom terms: a list of named sections and the sentence by which buyers agree
 * to them. The event's stored value is normalized into an agreement, each dialog builds a whole
 * new agreement from it, and a single write checks, stores and refreshes it. The refreshed event
 * then gives the next agreement, so the card keeps no copy of its own. Its only state is the
 * dialog that is open.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { sentences } from "@/kit/values/sentences";
import { AddButton } from "../cards/AddButton";
import { Note } from "../cards/Note";
import { SettingsCard } from "../cards/SettingsCard";
import { refreshOf, saveSettings } from "../event-save";
import { agreementProblem, normalizeCustomTerms, toStored, visibleText, withoutSection } from "./agreement";
import type { Agreement, Section } from "./agreement";
import { SectionDialog, SentenceDialog } from "./agreement-dialogs";
import { ConsentPreview } from "./ConsentPreview";

/**
 * A "section" dialog without a section adds one, with a section it edits that one. Removing always
 * needs to know which, while the sentence and clearing concern the whole agreement.
 */
type Dialog =
  | { kind: "section"; section?: Section }
  | { kind: "remove"; section: Section }
  | { kind: "sentence" | "clear" };

/** Each change is saved at once, apart from the page's form. */
export function AgreementCard() {
  const { t } = useTranslation("events", { keyPrefix: "customTerms" });
  const event = useOpenEvent();
  // Normalizing builds the section objects anew, so it runs only when the stored value changes.
  // The dialog state holds on to one of these objects, which may therefore be older than the
  // present list after a refresh.
  const agreement = useMemo(() => normalizeCustomTerms(event.customEventTermsHtml), [event.customEventTermsHtml]);
  const sections = agreement.htmlArray;
  const [dialog, setDialog] = useState<Dialog>();
  const close = () => setDialog(undefined);

  const save = useWrite({
    async write(next: Agreement) {
      // Checked here, in the one place that every change passes through, so removing a section is
      // held to the same rules as editing one. The problem is a translation key, and throwing its
      // text keeps anything from being sent.
      const problem = agreementProblem(next);
      if (problem) throw new ShownFailure(t(problem));
      return saveSettings(event, { customEventTermsHtml: toStored(next) });
    },
    refreshes: refreshOf(event),
    success: t("saved"),
  });
  // For the confirmations: they close once the save has succeeded and stay open after a failure.
  // The empty handler keeps the rejected promise from being reported as unhandled.
  const saveAndClose = (next: Agreement) => void save(next).then(close, () => {});
  // The form dialogs get the save itself, so its promise, and with it a failure, reaches their own
  // onSubmit.
  const editing = { agreement, onSave: save, onClose: close };
  const confirming = { isOpen: true, tone: "danger", isLoading: save.isPending, onClose: close } as const;

  // The preview, the sentence and clearing make sense only with at least one section; adding is
  // always offered. Clearing saves an empty sentence along with the empty list, so no reference to
  // a removed section is left behind.
  return (
    <SettingsCard title={t("cardTitle")} subtitle={t("cardDescription")} icon="gavel">
      {sections.length ? (
        <>
          <RecordList isFramed aria-label={t("rulesTableTitle")}>
            {sections.map((section, index) => (
              <RecordRow
                key={index}
                title={section.label || t("unnamed")}
                notes={<span className="tw:line-clamp-1">{visibleText(section.html) || t("emptyContent")}</span>}
                rowMenu={[
                  { label: t("edit"), onClick: () => setDialog({ kind: "section", section }) },
                  { label: t("remove"), variant: "danger", onClick: () => setDialog({ kind: "remove", section }) },
                ]}
              />
            ))}
          </RecordList>
          <div className="tw:flex tw:flex-col tw:gap-1.5">
            <h3 className="tw:text-sm tw:font-medium">{t("whatBuyersSee")}</h3>
            <ConsentPreview {...agreement} />
          </div>
        </>
      ) : (
        <Note>{t("emptyMessage")}</Note>
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <AddButton onClick={() => setDialog({ kind: "section" })}>{t("addCustomTerm")}</AddButton>
        {sections.length > 0 && (
          <>
            <Button variant="tertiary" size="sm" onClick={() => setDialog({ kind: "sentence" })}>
              {t("editConsentTitle")}
            </Button>
            <Button variant="ghost" size="sm" onClick={() => setDialog({ kind: "clear" })}>
              {t("clearAll")}
            </Button>
          </>
        )}
      </div>
      {dialog?.kind === "section" && <SectionDialog {...editing} opened={dialog.section} />}
      {dialog?.kind === "sentence" && <SentenceDialog {...editing} />}
      {dialog?.kind === "remove" && (
        <ConfirmModal
          {...confirming}
          title={t("removeSectionTitle")}
          confirmLabel={t("remove")}
          onConfirm={() => saveAndClose(withoutSection(agreement, dialog.section))}
        >
          {sentences(t("removeSectionConfirmLine1"), t("actionCannotBeUndone"))}
        </ConfirmModal>
      )}
      {dialog?.kind === "clear" && (
        <ConfirmModal
          {...confirming}
          title={t("clearAllTitle")}
          confirmLabel={t("clearAll")}
          onConfirm={() => saveAndClose({ mainLabel: "", htmlArray: [] })}
        >
          {sentences(t("clearAllConfirmLine1"), t("clearAllConfirmLine2"))}
        </ConfirmModal>
      )}
    </SettingsCard>
  );
}
