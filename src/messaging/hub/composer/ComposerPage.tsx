/*
 * Loads one campaign and lets it be edited, tested, sent, copied or deleted. `ComposerPage` keeps
 * the record fresh by polling, `ComposerForm` holds the form and saves its changes, and `Composer`
 * lays out the page inside that form. Two versions of the message are therefore at hand:
 * `campaign`, as the server last gave it, and `values`, as typed. Actions on the saved record wait
 * until the two agree, and a test of unsaved text goes through a save first.
 */
import { useQuery } from "@tanstack/react-query";
import { use, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useForm } from "@/kit/form/useForm";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { StepBackContext } from "@/kit/layout/step-back";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { isWholeEmail } from "../../design-document";
import { useMessagingPaths } from "../design-editor-slot";
import { messagingPath, toMessagingBody } from "../messaging-api";
import { MessagingCampaign, ownStepOf } from "../messaging-records";
import { campaignPath, campaignQuery, postForCampaign } from "../campaign-service";
import { CampaignStatusBadge } from "../CampaignTable";
import { categoryOfMessage } from "../templates/template-rules";
import { templateDraftOf } from "../templates/template-service";
import { TemplateDialog } from "../templates/TemplateDialog";
import { changesToSend, draftOf, type CampaignDraft } from "./campaign-draft";
import { CampaignHistoryPanel, CampaignState } from "./CampaignState";
import { MessageFacts } from "./MessageFacts";
import { MessageFields } from "./MessageFields";
import { OrinPanel } from "./OrinPanel";
import { SendPanel } from "./SendPanel";
import { TestDialog } from "./TestDialog";

/**
 * Applies while a campaign is being sent, when its status is about to change; a scheduled one is
 * looked at only every 30 seconds.
 */
const SENDING_POLL_MS = 1500;
const SCHEDULED_POLL_MS = 30_000;

interface ComposerProps {
  brandId: string;
  campaign: MessagingCampaign;
  /** A teammate has deleted it; what is typed here can still be copied. */
  isGone: boolean;
}

function useBackToList(brandId: string) {
  const { t } = useTranslation("messaging");
  return { to: `${useMessagingPaths(brandId).basePath}/campaigns`, label: t("editor.backToList") };
}

function MessageGone() {
  const { t } = useTranslation("messaging");
  return <EmptyState title={t("editor.notFound")} description={t("editor.notFoundDescription")} />;
}

function Composer({ brandId, campaign, isGone, onTest }: ComposerProps & { onTest: () => void }) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const goOn = useGoOn();
  const back = useBackToList(brandId);
  const stepBack = use(StepBackContext);
  const { values, isDirty, submit } = useForm<CampaignDraft>();
  const [isSavingTemplate, setSavingTemplate] = useState(false);
  // Filled when the user comes from a suggestion saved as a draft, and null when the page is
  // opened directly.
  const suggested: { scheduledAt?: string } | null = useLocation().state;
  // Whoever takes it back to correct it means the same time again, as does whoever edits a suggestion.
  const [scheduledAt, setScheduledAt] = useState(campaign.scheduledAt || suggested?.scheduledAt || "");
  // Sets state during rendering, which React allows as long as a condition ends it: on the next
  // pass both times are equal. An empty time from the server is not copied. So if a message
  // scheduled for 18:00 is cancelled and its time cleared, 18:00 stays and `SendPanel` still
  // offers it.
  if (campaign.scheduledAt && campaign.scheduledAt !== scheduledAt) setScheduledAt(campaign.scheduledAt);
  const may = (action: string) => campaign.allowedActions.includes(action);
  // Decides between fields and plain facts, and whether `OrinPanel` shows. The save bar in
  // `ComposerForm` makes the same test, so the two must stay in step.
  const mayWrite = ownStepOf(campaign) === "update";
  const refreshes = { path: messagingPath(brandId) };
  const duplicate = useWrite({
    write: (_: void, attempt) => postForCampaign(campaignPath(brandId, campaign.id, "duplicate"), {}, attempt),
    refreshes,
    success: t("editor.duplicated"),
    // Opens the copy under the list's path, using the id from the answer.
    onSuccess: ({ id }) => goOn(`${back.to}/${id}`),
  });
  const remove = useWrite({
    // The version is the one on the page when delete was pressed. If a poll brings version 6 while
    // the question is open, the request still carries 5, the one the user was looking at.
    write: (version: number, attempt) =>
      apiClient.delete(campaignPath(brandId, campaign.id), { ...attempt, params: { version } }),
    refreshes,
    confirm: {
      title: t("editor.deleteTitle"),
      message: t("editor.deleteMessage"),
      confirmLabel: t("editor.delete"),
      cancelLabel: t("editor.keep"),
      tone: "danger",
    },
    success: t("editor.deleted"),
    // `stepBack` is tried first, and the list is opened only if it returns something falsy.
    // `replace` then keeps the deleted message's address out of the browser's history.
    onSuccess: () => stepBack(back.to) || goOn(back.to, { replace: true }),
  });
  const who = campaign.updatedBy?.name || t("common.aTeammate");
  // Duplicating sends only the campaign's id and deleting its version, so neither would take in
  // what is typed but unsaved. Both are disabled until the form is clean.
  const whenSaved = isDirty ? { disabled: true, tooltip: t("editor.unsaved") } : {};
  // While the form is dirty, `onTest` submits with the intent `test`, and `ComposerForm` opens the
  // dialog after saving; otherwise the dialog opens at once. When the campaign is gone, the notice
  // takes the place of `SendPanel` and the fields stay.
  return (
    <DashboardSectionShell
      title={campaign.name || t("editor.untitled")}
      badge={<CampaignStatusBadge status={campaign.status} />}
      subtitle={campaign.status === "draft" && t("editor.lastEdited", { who, time: format.moment(campaign.updatedAt) })}
      back={back}
      secondaryActions={[
        // A template is made of blocks, which can't hold a finished design.
        (values.designDocument || !isWholeEmail(values.body)) && {
          label: t("templates.saveAsTemplate"),
          // The template is made from `values`, so it includes unsaved typing and needs no
          // `whenSaved`. The dialog's draft gets an undefined `id` and `version` so that the
          // campaign's own aren't carried over.
          onClick: () => setSavingTemplate(true),
        },
        may("duplicate") && {
          label: t("editor.duplicate"),
          onClick: () => duplicate.start(),
          isLoading: duplicate.isPending,
          ...whenSaved,
        },
        may("delete") && {
          label: t("editor.delete"),
          variant: "danger",
          onClick: () => remove.start(campaign.version),
          ...whenSaved,
        },
      ]}
    >
      <CampaignState brandId={brandId} campaign={campaign} />
      <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:xl:grid-cols-[minmax(0,1fr)_340px]">
        {/* What was typed before a colleague sent it can still be copied. */}
        {mayWrite || isDirty ? (
          <MessageFields brandId={brandId} savedBody={campaign.body} />
        ) : (
          <MessageFacts brandId={brandId} campaign={campaign} />
        )}
        <section aria-label={t("editor.sidebar")} className="tw:flex tw:flex-col tw:gap-4">
          {isGone ? (
            <MessageGone />
          ) : (
            campaign.status === "draft" && (
              <SendPanel
                brandId={brandId}
                campaign={{ ...campaign, scheduledAt }}
                onTest={isDirty ? () => submit("test") : onTest}
              />
            )
          )}
          {mayWrite && <OrinPanel brandId={brandId} />}
          <CampaignHistoryPanel brandId={brandId} campaign={campaign} />
        </section>
      </div>
      {remove.dialog}
      {isSavingTemplate && (
        <TemplateDialog
          brandId={brandId}
          title={t("templates.saveTitle")}
          draft={templateDraftOf({
            ...values,
            id: undefined,
            version: undefined,
            category: categoryOfMessage(values),
          })}
          event={campaign.event}
          onClose={() => setSavingTemplate(false)}
        />
      )}
    </DashboardSectionShell>
  );
}

/**
 * Keeps the test dialog's state outside `Composer`, because both the submit handler and the test
 * button have to open it.
 */
function ComposerForm(props: ComposerProps) {
  const { brandId, campaign } = props;
  const { t } = useTranslation("messaging");
  const [isTesting, setTesting] = useState(false);
  // Sends only changed parts as a patch. It refreshes the campaigns and the overview, a narrower
  // range than the writes in `Composer`, which refresh the whole messaging path.
  const save = useWrite({
    write: (changes: Partial<CampaignDraft>, attempt) =>
      apiClient.patch(campaignPath(brandId, campaign.id), toMessagingBody(changes), attempt),
    refreshes: { path: [campaignPath(brandId), messagingPath(brandId, "overview")] },
    failure: t("editor.saveFailed"),
  });
  const who = campaign.updatedBy?.name || t("common.aTeammate");
  // `initialValues` and `valuesOf` both go through `draftOf`, so the form compares copies of the
  // same shape. `valuesOf` parses first because it is handed a raw copy.
  return (
    <>
      <Form
        initialValues={draftOf(campaign)}
        valuesOf={(copy) => draftOf(parse(MessagingCampaign, copy))}
        undivided={[["audience"], ["designDocument"]]}
        conflictTexts={{ message: t("editor.conflict", { who }), keepMine: t("editor.keepMine") }}
        onSubmit={async (draft, { changes, intent }) => {
          // With nothing changed there is no request and no toast, and no test dialog either;
          // `Composer` asks for the `test` intent only when the form is dirty.
          if (!Object.keys(changes).length) return;
          // Must be awaited before the dialog opens: `TestDialog` gets only the campaign's id, so
          // a test started earlier could go out with the old text.
          await save(changesToSend(draft, changes));
          if (intent === "test") setTesting(true);
          else showToast(t("editor.saved"));
        }}
      >
        <Composer {...props} onTest={() => setTesting(true)} />
        <SaveBar canSave={ownStepOf(campaign) === "update"} />
      </Form>
      {isTesting && <TestDialog brandId={brandId} campaignId={campaign.id} onClose={() => setTesting(false)} />}
    </>
  );
}

export function ComposerPage({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging");
  const back = useBackToList(brandId);
  const campaign = useQuery({
    ...campaignQuery(brandId, useParams().campaignId ?? ""),
    // `looksAgainAfter` has the first say. After it, `sending` gives 1500 ms, `scheduled` 30,000
    // ms, and other statuses give false, which stops the polling.
    refetchInterval: (query) =>
      looksAgainAfter(query) ||
      (query.state.data?.status === "sending"
        ? SENDING_POLL_MS
        : query.state.data?.status === "scheduled" && SCHEDULED_POLL_MS),
  });
  const isGone = failureStatus(campaign.error) === 404;
  // Data is checked before the error, since the query keeps its last data when a later fetch
  // fails. A campaign deleted during editing thus leaves the form standing with `isGone` set, and
  // only a first load that fails reaches the shell below.
  if (campaign.data) return <ComposerForm brandId={brandId} campaign={campaign.data} isGone={isGone} />;
  return (
    <DashboardSectionShell title={t("editor.message")} back={back}>
      {isGone ? <MessageGone /> : <LoadState of={campaign}>{() => null}</LoadState>}
    </DashboardSectionShell>
  );
}
