/*
 * Lets a composer take its subject and body from a template, or save them as a new one.
 * TemplateButtons works on the values of the form around it and opens one of two dialogs. In the
 * chooser, picking a row hands the template to fillFrom, which loads its body, puts the text into
 * the form and closes the dialog. In the save dialog, the entered details are joined with the
 * current subject and body and written through createEmailTemplate. Both dialogs take their
 * wording from the same origin, which also decides whose templates are read and written.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { useForm } from "@/kit/form/useForm";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { emailTemplatesPath, emailTemplatesQuery, type EmailTemplate, type Origin } from "../../email-template-service";
import { sectionPathOf } from "../origin";
import { SaveAsTemplateModal } from "../templates/SaveAsTemplateModal";
import { contentOf, createEmailTemplate } from "../templates/template-writes";
import { hasText, type EmailContent } from "./email-draft";
import { useComposerTexts } from "./useComposerTexts";

interface TemplateButtonsProps {
  origin: Origin;
  /** An event offers its brand's templates too. */
  brandId?: string;
}

/** Fills the e-mail around it from a template, or keeps it as one. */
export function TemplateButtons({ origin, brandId }: TemplateButtonsProps) {
  const { t } = useTranslation("marketing");
  // Wording that differs between brand and event comes from here, while the failure text below
  // comes from the marketing catalogue through t.
  const { word, chooseTemplate, saveAsTemplate } = useComposerTexts(origin);
  // Called without arguments, since the form belongs to the composer outside; values therefore
  // follow what is being typed there.
  const { values, touch } = useForm<EmailContent>();
  const { put, undo } = useReadyText<EmailContent>();
  // One state for both dialogs, so they can't be open together; undefined means that neither is.
  const [dialog, setDialog] = useState<"choose" | "save">();
  const close = () => setDialog(undefined);
  // Names the same list path that this origin's templates are kept under, so that the chooser can
  // offer the new template after a save.
  const save = useWrite({
    write: (template: object, attempt) => createEmailTemplate(origin, template, attempt),
    refreshes: { path: emailTemplatesPath(origin) },
    success: word("saveTemplateSuccess"),
  });
  const { subject, body } = values;

  // Opens the save dialog only when there is something to keep. A subject of spaces fails on trim,
  // and a body such as "<p><br></p>" fails on hasText though the string isn't empty. In that case
  // both fields are touched and a toast says why no dialog came.
  function askName() {
    if (subject.trim() && hasText(body)) return setDialog("save");
    touch("subject", "body");
    showToast(word("saveTemplateNeedsContent"), "error");
  }

  async function fillFrom(template: EmailTemplate) {
    try {
      // Loaded before anything is put, so a failed load leaves the draft as it was and the chooser
      // open for another try.
      const content = await contentOf(template);
      // With no content the body key is left out altogether, so only the subject is handed to put
      // and no empty body is passed along.
      put({ subject: template.subject, ...(content && { body: content }) });
      close();
    } catch {
      showToast(t("emailTemplates.contentFailed"), "error");
    }
  }

  // Each dialog is mounted only while it is open. In the saved object, subject, body and enabled
  // come after the named values and so win over equal keys, whereas type comes before them.
  // Enabled is 1, which passes the truthiness filter of the chooser.
  return (
    <div className="tw:flex tw:flex-wrap tw:gap-2">
      <Button
        variant="tertiary"
        size="sm"
        data-walkthrough="messaging-modal-template"
        onClick={() => setDialog("choose")}
      >
        {chooseTemplate}
      </Button>
      <Button variant="tertiary" size="sm" onClick={askName}>
        {saveAsTemplate}
      </Button>
      {undo}
      {dialog === "choose" && <TemplateChooser origin={origin} brandId={brandId} onChoose={fillFrom} onClose={close} />}
      {dialog === "save" && (
        <SaveAsTemplateModal
          defaultName={subject}
          onSave={(named) => save({ type: "messaging", ...named, subject, body, enabled: 1 })}
          onClose={close}
        />
      )}
    </div>
  );
}

/**
 * Shared by the origin's own list and its brand's, so both follow the same rules. The filter sits
 * in select, which shapes what this component sees and leaves the cached list whole, disabled
 * templates included.
 */
const offeredQuery = (origin: Origin) => ({
  ...emailTemplatesQuery(origin),
  select: (templates: EmailTemplate[]) => templates.filter(({ enabled }) => enabled),
  // One may just have been created in another tab.
  refetchOnWindowFocus: "always" as const,
});

interface TemplateChooserProps extends TemplateButtonsProps {
  /**
   * The result is ignored, so an async handler fits; it has to deal with its own failures, as
   * fillFrom does.
   */
  onChoose: (template: EmailTemplate) => unknown;
  onClose: () => void;
}

function TemplateChooser({ origin, brandId = "", onChoose, onClose }: TemplateChooserProps) {
  const { word, templatesTitle, select } = useComposerTexts(origin);
  const own = useQuery(offeredQuery(origin));
  // Without a brand the id is an empty string and the query stays disabled. It then has neither
  // data nor error, so showsBrand is false and the section is left out.
  const ofBrand = useQuery({ ...offeredQuery({ type: "brand", id: brandId }), enabled: !!brandId });
  // An event's admin may have no role on its brand.
  const showsBrand = ofBrand.isError ? failureStatus(ofBrand.error) !== 403 : !!ofBrand.data?.length;

  // Draws either list; LoadState calls it with the templates once they are there.
  const list = (templates: EmailTemplate[]) => (
    <RecordList>
      {templates.map((template) => (
        <RecordRow
          key={template.id}
          title={`${word("templateLabelName")} ${template.name}`}
          isStacked
          notes={[
            `${word("templateLabelSubject")} ${template.subject}`,
            template.description && `${word("templateLabelDescription")} ${template.description}`,
          ]}
        >
          <Button
            variant="tertiary"
            size="sm"
            aria-label={labelled(select, template.name)}
            onClick={() => onChoose(template)}
          >
            {select}
          </Button>
        </RecordRow>
      ))}
    </RecordList>
  );

  // The link to a new template opens in another tab, so the draft in this one isn't lost; coming
  // back focuses the window and refetches the lists.
  return (
    <BaseModal
      isOpen
      title={templatesTitle}
      onClose={onClose}
      actions={
        <>
          <Button
            variant="tertiary"
            as={Link}
            to={`${sectionPathOf(origin)}/email-templates/classic?new`}
            target="_blank"
          >
            {word("newTemplate")}
          </Button>
          <Button variant="tertiary" onClick={onClose}>
            {word("close")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-2">
        <LoadState
          of={own}
          empty={
            <EmptyState
              iconName="email-templates"
              title={word("noEmailTemplatesTitle")}
              description={word("noEmailTemplatesMessage")}
            />
          }
        >
          {list}
        </LoadState>
        {showsBrand && (
          <>
            <SectionHeader title={word("brandEmailTemplatesTitle")} />
            <LoadState of={ofBrand}>{list}</LoadState>
          </>
        )}
      </div>
    </BaseModal>
  );
}
