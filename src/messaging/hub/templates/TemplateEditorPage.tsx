import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams, useSearchParams } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { EmailContentFields, SmsBodyField } from "../../content-fields";
import { useMessagingPaths } from "../../design-editor-slot";
import type { MessagingTemplate } from "../../messaging-records";
import { VisualBuilder } from "../VisualBuilder";
import { saveTemplate, templateDraftOf, templatePath, templateQuery, type TemplateDraft } from "./template-service";
import { AboutTemplateFields, templateDraftOfCopy } from "./TemplateDialog";

const FIELDS = "tw:flex tw:flex-col tw:gap-4";

function TemplateEditor({ brandId, template }: { brandId: string; template: Partial<MessagingTemplate> }) {
  const { t } = useTranslation("messaging");
  const navigate = useNavigate();
  const { basePath, event } = useMessagingPaths(brandId);
  const isStarter = template.source === "starter";
  const readOnly = isStarter || template.uploaded;
  const draft = templateDraftOf(template);
  const save = useWrite({
    write: (values: Partial<TemplateDraft>, attempt) => saveTemplate(brandId, values, attempt),
    refreshes: { path: templatePath(brandId) },
    success: t(isStarter ? "templateEditor.copySaved" : "templates.saved"),
    failure: t("templates.saveFailed"),
    onSuccess: ({ id }) =>
      id !== template.id && navigate(`${basePath}/templates/${encodeURIComponent(id)}`, { replace: true }),
  });
  const saveCopy = () =>
    save.start({ ...draft, id: undefined, name: t("templateEditor.copyName", { name: draft.name }) });
  const who = template.updatedBy?.name || t("common.aTeammate");
  return (
    <Form
      initialValues={draft}
      valuesOf={templateDraftOfCopy}
      conflictTexts={{ message: t("templates.conflict", { who }), keepMine: t("templateEditor.keepMine") }}
      onSubmit={(values, { changes }) =>
        save(values.id ? { ...changes, id: values.id, version: values.version } : values)
      }
    >
      {template.uploaded && <Callout>{t("templates.uploadedNote")}</Callout>}
      {isStarter && (
        <Callout>
          <p>{t("templateEditor.starterNote")}</p>
          <Button data-confirms fitContent isLoading={save.isPending} onClick={saveCopy}>
            {t("templateEditor.saveCopy")}
          </Button>
        </Callout>
      )}
      <Card title={t("templateEditor.about")} contentClassName={FIELDS}>
        <AboutTemplateFields event={template.event ?? event} disabled={readOnly} />
      </Card>
      <Card title={t("editor.message")} contentClassName={FIELDS}>
        {draft.channel === "sms" ? (
          <SmsBodyField hasEvent readOnly={readOnly} />
        ) : (
          <>
            <EmailContentFields hasEvent showBody={false} readOnly={readOnly} />
            <VisualBuilder brandId={brandId} eventId={draft.eventId || event?.id} readOnly={readOnly} />
          </>
        )}
      </Card>
      <SaveBar saveLabel={t("templates.save")} />
    </Form>
  );
}

export function TemplateEditorPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "templateEditor" });
  const { templateId = "new" } = useParams();
  const [address] = useSearchParams();
  const { basePath } = useMessagingPaths(brandId);
  const isNew = templateId === "new";
  const template = useQuery({ ...templateQuery(brandId, templateId), enabled: !isNew });
  return (
    <DashboardSectionShell
      width="focused"
      title={isNew ? t("newTitle") : template.data?.name || t("panelLabel")}
      subtitle={t("subtitle")}
      back={{ to: `${basePath}/templates`, label: t("back") }}
    >
      {isNew ? (
        <TemplateEditor brandId={brandId} template={{ kind: address.get("kind") ?? "" }} />
      ) : failureStatus(template.error) === 404 ? (
        <EmptyState title={t("notFound")} />
      ) : (
        <LoadState of={template}>{(data) => <TemplateEditor brandId={brandId} template={data} />}</LoadState>
      )}
    </DashboardSectionShell>
  );
}
