/*
 * Shows one message template on a page of its own, as an editor or as a fixed view. The address
 * decides first: "new" starts an empty draft, and any other id is loaded. A starter or uploaded
 * template then goes to the fixed view, which offers to use it or save a copy, and the rest open
 * in a form. Both views save through the same hook, which moves on to the new template's page when
 * the saved values had no id.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useParams, useSearchParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { failureStatus } from "@/kernel/api/failures";
import { Form } from "@/kernel/form/Form";
import { useIsFormOpen } from "@/kernel/form/open-forms";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { EmailContentFields, SmsBodyField } from "../content-fields";
import { useMessagingPaths } from "../design-editor-slot";
import type { MessagingTemplate } from "../messaging-records";
import { useNewMessageActions } from "../campaign-service";
import { MessageContent } from "../MessageContent";
import { VisualBuilder } from "../VisualBuilder";
import { GIFT_KIND } from "./template-rules";
import { saveTemplate, templateDraftOf, templatePath, templateQuery, type TemplateDraft } from "./template-service";
import { AboutTemplateFields, templateDraftOfCopy } from "./TemplateDialog";

const FIELDS = "tw:flex tw:flex-col tw:gap-4";

/** Saves a template; a new one then has a page of its own. */
function useSaveTemplate(brandId: string, success: string) {
  const { t } = useTranslation("messaging", { keyPrefix: "templates" });
  const goOn = useGoOn();
  const { basePath } = useMessagingPaths(brandId);
  // The success text comes from the caller, as saving an edit and saving a copy are announced
  // differently.
  return useWrite({
    write: (values: Partial<TemplateDraft>, attempt) => saveTemplate(brandId, values, attempt),
    refreshes: { path: templatePath(brandId) },
    success,
    failure: t("saveFailed"),
    // `id` is the one that was submitted, not the saved one. With an id the user stays on the
    // page. Without one the page moves to the saved template, or to the list if nothing came back.
    // Replacing the history entry keeps the Back button from returning to the form for a new
    // template, which could save it a second time.
    onSuccess: (saved, { id }) =>
      id || goOn(`${basePath}/templates${saved ? `/${encodeURIComponent(saved.id)}` : ""}`, { replace: true }),
  });
}

/**
 * A new template arrives with just its kind, hence the Partial; `templateDraftOf` turns either
 * case into a draft.
 */
function TemplateEditor({ brandId, template }: { brandId: string; template: Partial<MessagingTemplate> }) {
  const { t } = useTranslation("messaging");
  const { event } = useMessagingPaths(brandId);
  const draft = templateDraftOf(template);
  const save = useSaveTemplate(brandId, t("templates.saved"));
  // `||` also covers a teammate whose name is an empty text, which `??` would let through into the
  // conflict message.
  const who = template.updatedBy?.name || t("common.aTeammate");
  // An existing template sends only what was changed: a new name gives the name, the id and the
  // version. The version is taken from the form's values and not from `template`, which may have
  // been read again since the form was filled. A new template has no id and sends all its values.
  return (
    <Form
      initialValues={draft}
      valuesOf={templateDraftOfCopy}
      conflictTexts={{ message: t("templates.conflict", { who }), keepMine: t("templateEditor.keepMine") }}
      onSubmit={(values, { changes }) =>
        save(values.id ? { ...changes, id: values.id, version: values.version } : values)
      }
    >
      <Card title={t("templateEditor.about")} contentClassName={FIELDS}>
        <AboutTemplateFields event={template.event ?? event} />
      </Card>
      <Card title={t("editor.message")} contentClassName={FIELDS}>
        {draft.channel === "sms" ? (
          <SmsBodyField hasEvent />
        ) : (
          <>
            <EmailContentFields hasEvent showBody={false} />
            <VisualBuilder brandId={brandId} eventId={draft.eventId || event?.id} />
          </>
        )}
      </Card>
      <SaveBar saveLabel={t("templates.save")} />
    </Form>
  );
}

interface FixedTemplateProps {
  brandId: string;
  template: MessagingTemplate;
  /**
   * Passed down because this view draws the shell itself, to add its own actions to the page's
   * title and back link.
   */
  shell: DashboardSectionShellProps;
}

/** A ready-made template, or one that was uploaded as HTML: used as it is. */
function FixedTemplate({ brandId, template, shell }: FixedTemplateProps) {
  const { t } = useTranslation("messaging");
  const { event } = useMessagingPaths(brandId);
  const { fromTemplate, isPending } = useNewMessageActions(brandId, event?.id);
  const save = useSaveTemplate(brandId, t("templateEditor.copySaved"));
  const { name, uploaded } = template;
  // The id has to be cleared after the spread, or the draft's own would win. Without an id the
  // save counts as new, and `useSaveTemplate` then opens the copy's page.
  const copy = { ...templateDraftOf(template), id: undefined, name: t("templateEditor.copyName", { name }) };
  // An uploaded template can't be copied, and one of the gift kind can't be used for a message
  // from here, so an uploaded gift template has neither action.
  return (
    <DashboardSectionShell
      {...shell}
      secondaryActions={[
        !uploaded && {
          label: t("templateEditor.saveCopy"),
          // There is no form here to submit, so the write is started directly with the prepared
          // copy.
          onClick: () => save.start(copy),
          isLoading: save.isPending,
        },
      ]}
      actions={
        template.kind !== GIFT_KIND && (
          <Button data-confirms isLoading={isPending} onClick={() => void fromTemplate(template)}>
            {t("templates.use")}
          </Button>
        )
      }
    >
      <Callout>{t(uploaded ? "templates.uploadedNote" : "templateEditor.starterNote")}</Callout>
      <MessageContent brandId={brandId} eventId={event?.id} message={template} />
    </DashboardSectionShell>
  );
}

export function TemplateEditorPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "templateEditor" });
  const { t: marketing } = useTranslation("marketing");
  // An address without an id counts as "new", which makes that word unavailable as a template's
  // id.
  const { templateId = "new" } = useParams();
  const [address] = useSearchParams();
  const { basePath } = useMessagingPaths(brandId);
  const isNew = templateId === "new";
  // For a new template the query is switched off, so "new" is never requested as an id and `data`
  // stays undefined.
  const template = useQuery({ ...templateQuery(brandId, templateId), enabled: !isNew });
  const { data } = template;
  const isFormOpen = useIsFormOpen();
  // What somebody types stays when a colleague deletes the template: saving then says why it can't be done.
  const isGone = failureStatus(template.error) === 404 && !isFormOpen;
  // While the template loads, or if its name is empty, the general label stands in as the title.
  const shell: DashboardSectionShellProps = {
    width: "focused",
    title: isNew ? t("newTitle") : data?.name || t("panelLabel"),
    back: { to: `${basePath}/templates`, label: t("back") },
  };
  // Has to come before the editor is chosen, since that would put these templates into an editable
  // form. It stands below all the hooks, because React needs them to run in the same order on each
  // render.
  if (data && (data.source === "starter" || data.uploaded))
    return <FixedTemplate brandId={brandId} template={data} shell={shell} />;
  // Only an event's own are used there.
  const isSentByOthers = data?.channel === "email" && !!data.event;
  // A missing template is checked before `LoadState`, so a 404 gets its own text and other
  // failures are left to `LoadState`. While a form is open a 404 doesn't count as gone, and the
  // editor's branch is kept.
  return (
    <DashboardSectionShell
      {...shell}
      subtitle={isSentByOthers ? marketing("emailTemplates.changesFollow") : t("subtitle")}
    >
      {isNew ? (
        <TemplateEditor brandId={brandId} template={{ kind: address.get("kind") ?? "" }} />
      ) : isGone ? (
        <EmptyState title={t("notFound")} />
      ) : (
        <LoadState of={template}>{(own) => <TemplateEditor brandId={brandId} template={own} />}</LoadState>
      )}
    </DashboardSectionShell>
  );
}
