/*
 * Collects the email, the direct message and the ticket types for a presale invitation, and sends
 * them in one write after a confirmation. The form starts with empty texts and the ticket types
 * already set on the workflow. On submit its values pass to the write, which adds the workflow's
 * id and lock version. With nobody ready, the form explains this and its submit button is
 * disabled.
 */
import { useTranslation } from "react-i18next";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { SalesStartNotice } from "@/tickets/SalesStartNotice";
import { TicketsField } from "@/tickets/TicketPicker";
import { LONGEST_MESSAGE } from "./flow-describe";
import { MessageTemplateField } from "./MessageTemplateField";
import { workflowPath, workflowsPath, type AutoReplyWorkflow } from "./workflow";
import { WorkflowsService, type PresaleLaunch } from "./workflow-service";

interface PresaleLaunchDialogProps {
  brandId: string;
  workflow: AutoReplyWorkflow;
  /**
   * The number of ready fans as the caller knows it. It feeds the wording and decides whether
   * launching is possible, but isn't part of the request.
   */
  readyCount: number;
  onClose: () => void;
}

/** Sends all fans who are ready their own invitation. */
export function PresaleLaunchDialog({ brandId, workflow, readyCount: count, onClose }: PresaleLaunchDialogProps) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "presaleLaunch" });
  // The lock version sent is that of the workflow passed in. If the workflow has changed since,
  // the version conflict gets a message of its own instead of the general failure. After a
  // success, what is read under the brand's workflows path is refreshed.
  const launch = useWrite({
    write: (wish: PresaleLaunch, attempt) =>
      WorkflowsService.launchPresale(brandId, workflow.id, wish, workflow.lockVersion, attempt),
    refreshes: { path: workflowsPath(brandId) },
    success: t("toast.launched", { count }),
    failure: { version_conflict: t("toast.conflict"), otherwise: t("toast.failed") },
    confirm: {
      title: t("confirm.title", { count }),
      message: t("confirm.description"),
      confirmLabel: t("confirm.confirm"),
      cancelLabel: t("confirm.keep"),
    },
  });
  // Ticket type ids are strings in the form and numbers in the request, so [4, 7] becomes ["4",
  // "7"] and is turned back on submit. The message is checked for length first, then for a literal
  // "{link}": one that is both too long and without the link reports only its length. A message of
  // exactly LONGEST_MESSAGE characters passes.
  return (
    <>
      <FormDialog
        title={t("title")}
        draftName={workflowPath(brandId, workflow.id)}
        initialValues={{
          emailSubject: "",
          emailBody: "",
          dmMessage: "",
          ticketTypeIds: workflow.actionConfig.ticketTypeIds.map(String),
        }}
        submitLabel={t("launch")}
        isSubmitDisabled={!count}
        onSubmit={({ ticketTypeIds, ...texts }) => launch({ ...texts, ticketTypeIds: ticketTypeIds.map(Number) })}
        onClose={onClose}
      >
        {count ? <p>{t("intro", { count })}</p> : <Callout>{t("noneReady")}</Callout>}
        <UnpublishedNotice eventId={workflow.actionConfig.eventId} />
        <SalesStartNotice eventId={String(workflow.actionConfig.eventId)} />
        <TextField
          name="emailSubject"
          label={t("emailSubject")}
          placeholder={t("emailSubjectPlaceholder")}
          required={t("errors.subjectRequired")}
        />
        <TextAreaField
          name="emailBody"
          label={t("emailBody")}
          hint={t("emailBodyHint")}
          placeholder={t("emailBodyPlaceholder")}
          required={t("errors.bodyRequired")}
        />
        <MessageTemplateField
          name="dmMessage"
          label={t("dmMessage")}
          hint={t("dmMessageHint")}
          placeholder={t("dmMessagePlaceholder")}
          variables={["first_name", "event_name", "date", "link", "username"]}
          required={t("errors.dmRequired")}
          check={(text) =>
            (text.length > LONGEST_MESSAGE && t("errors.dmTooLong", { count: LONGEST_MESSAGE })) ||
            (!text.includes("{link}") && t("errors.dmLinkRequired"))
          }
        />
        <TicketsField
          name="ticketTypeIds"
          label={t("ticketTypes")}
          hint={t("ticketTypesHint")}
          eventId={String(workflow.actionConfig.eventId)}
        />
      </FormDialog>
      {launch.dialog}
    </>
  );
}
