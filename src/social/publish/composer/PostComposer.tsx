import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { SeriesField } from "@/events/SeriesField";
import { conflictCopyOf, isVersionConflict, ShownFailure, unclearOutcome } from "@/kernel/api/failures";
import { optional, parse } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { FormDialog } from "@/kernel/form/FormDialog";
import { isSame } from "@/kernel/form/form-values";
import { claimFailure } from "@/kernel/form/untold-failures";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Field, FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, RadioField, SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { DraftAccountMultiSelect } from "../../accounts/DraftAccountMultiSelect";
import { connectedOf } from "../../accounts/social-accounts";
import { MEDIA_KINDS, type MediaKind } from "../../media-kinds";
import { useContentAssistant } from "../../plans/useContentAssistant";
import { usePublishingAccounts, type SocialPublishingAccount } from "../publishing-accounts";
import {
  canEdit,
  changedByPost,
  PUBLISHING_INTENTS,
  PublishingService,
  SocialPost,
  type PostAction,
} from "../social-post";
import { BestTimes } from "./BestTimes";
import { CaptionAssistant, useAssistantWords } from "./CaptionAssistant";
import {
  composerProblems,
  createdNews,
  hasCollaborators,
  hasCover,
  LONGEST_CAPTION,
  MOST_ACCOUNTS,
  newPostValues,
  overTheirs,
  toPostInput,
  valuesOfPost,
  type ComposerValues,
} from "./composer-values";
import { MediaField } from "./MediaField";
import { useKeptPost, type SentPost } from "./useKeptPost";

export interface PostComposerProps {
  brandId: string;
  /** The post to edit; without it a new one is written, for one account or several. */
  post?: SocialPost;
  /** What a new post starts with. */
  initialValues?: Partial<ComposerValues>;
  onClose: () => void;
}

/** Writes a post. Its texts stand in the `socialPublish` catalogue. */
export function PostComposer(props: PostComposerProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer" });
  const accounts = usePublishingAccounts(props.brandId);
  if (accounts.data) return <OpenComposer {...props} accounts={connectedOf(accounts.data)} />;
  return (
    <BaseModal isOpen title={t(props.post ? "editTitle" : "title")} size="lg" onClose={props.onClose}>
      <LoadState of={accounts}>{() => null}</LoadState>
    </BaseModal>
  );
}

type OpenComposerProps = PostComposerProps & { accounts: SocialPublishingAccount[] };

function OpenComposer({ brandId, post, initialValues, accounts, onClose }: OpenComposerProps) {
  const { t } = useTranslation("socialPublish");
  const isManager = useMay("brand.social.accounts");
  const { kept, keep, forget } = useKeptPost(brandId, post?.id);
  const [resumed, setResumed] = useState<SentPost>();
  const [first] = useState(() => {
    if (post) return valuesOfPost(post);
    return newPostValues({ accountIds: accounts.length === 1 ? [accounts[0]!.id] : [], ...initialValues });
  });

  const save = useWrite({
    async write({ values, before, action }: SentPost, attempt) {
      const isSameTry =
        resumed?.requestKey && isSame({ values, action }, { values: resumed.values, action: resumed.action });
      const key = isSameTry ? resumed.requestKey! : attempt.key;
      const own = { key, headers: requestKeyHeader(key) };
      try {
        const input = toPostInput(values, action, accounts);
        if (post)
          return [
            await PublishingService.update(
              brandId,
              { ...post, lockVersion: values.lockVersion ?? post.lockVersion },
              input,
              own,
            ),
          ];
        return await PublishingService.create(brandId, values.accountIds, input, own);
      } catch (failure) {
        if (isVersionConflict(failure)) keep({ values, before, action });
        else if (unclearOutcome(failure)) keep({ values, before, action, requestKey: key });
        throw failure;
      }
    },
    refreshes: changedByPost(brandId),
    success(saved, { values, action }) {
      if (post) return t("toast.updated");
      const wish = action === "schedule" && values.schedule === "next_slot" ? "queue" : action;
      return t(
        `toast.${createdNews(
          wish,
          saved.map(({ status }) => status),
        )}`,
      );
    },
    failure: { version_conflict: t("toast.conflictWhileWriting"), otherwise: t("composer.errors.saveFailed") },
    unclear: t("toast.composerUnknownOutcome"),
  });

  async function submit(values: ComposerValues, before: ComposerValues, isDraft: boolean) {
    const action: PostAction = isDraft ? "draft" : values.schedule === "now" ? "publish" : "schedule";
    try {
      await save({ values, before, action });
    } catch (failure) {
      // The list behind the composer shows what there is by now; what was typed is offered when it opens again.
      if (!isVersionConflict(failure) && !unclearOutcome(failure)) throw failure;
      const words = claimFailure(failure);
      // A post that a colleague has published or cancelled can't be opened again.
      const theirs = parse(optional(SocialPost), conflictCopyOf(failure));
      if (theirs && !canEdit(theirs)) throw new ShownFailure(t("common:form.conflict"));
      showToast(words, "warning");
    }
  }

  const isPlanned = post?.status === "scheduled" || post?.status === "pending_approval";
  /** A post isn't approved, nor sent back for approval, by a button that speaks of saving. */
  function labelOf({ schedule, accountIds }: ComposerValues) {
    const chosen = accounts.filter(({ id }) => accountIds.includes(id));
    const mustWait = !isManager && chosen.length > 0 && chosen.every(({ requiresApproval }) => requiresApproval);
    const staysAsItIs = post?.status === (mustWait ? "pending_approval" : "scheduled");
    if (staysAsItIs && schedule === "pick") return t("composer.actions.saveChanges");
    if (mustWait) return t("composer.actions.sendForApproval");
    return t(`composer.actions.${{ now: "publishNow", next_slot: "queue", pick: "schedule" }[schedule]}`);
  }

  return (
    <FormDialog<ComposerValues>
      size="lg"
      title={t(post ? "composer.editTitle" : "composer.title")}
      draftPlace={post && `post/${post.id}`}
      initialValues={first}
      validate={(values, intent) => {
        const problems = composerProblems(values, accounts, { isDraft: intent === "draft" });
        // A post keeps its account.
        if (post && problems.accountIds === "accountUnavailable") problems.accountIds = "ownAccountUnavailable";
        const words = ([field, key]: [string, string]) => [field, t(`composer.errors.${key}`, { max: MOST_ACCOUNTS })];
        return Object.fromEntries(Object.entries(problems).map(words));
      }}
      submitLabel={labelOf}
      cancelLabel={t("composer.actions.cancel")}
      actions={
        isPlanned
          ? undefined
          : (form) => (
              <Button variant="tertiary" disabled={form.isSubmitting} onClick={() => form.submit("draft")}>
                {t("composer.actions.saveDraft")}
              </Button>
            )
      }
      onSubmit={(values, { saved, intent }) => submit(values, saved, intent === "draft")}
      onClose={onClose}
    >
      {({ patch }) => (
        <>
          {kept && (
            <Callout iconName="warning">
              <p>{t(kept.requestKey ? "composer.kept.unconfirmed" : "composer.kept.conflict")}</p>
              <div className="tw:flex tw:flex-wrap tw:gap-2">
                <Button
                  size="sm"
                  variant="tertiary"
                  onClick={() => {
                    const values = post ? overTheirs(first, kept.before, kept.values) : kept.values;
                    patch(values);
                    setResumed({ ...kept, values });
                    forget();
                  }}
                >
                  {t("composer.kept.use")}
                </Button>
                <Button size="sm" variant="ghost" onClick={forget}>
                  {t("composer.kept.discard")}
                </Button>
              </div>
            </Callout>
          )}
          <ComposerFields brandId={brandId} accounts={accounts} post={post} />
        </>
      )}
    </FormDialog>
  );
}

interface ComposerFieldsProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  post?: SocialPost;
}

function ComposerFields({ brandId, accounts, post }: ComposerFieldsProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer" });
  const { t: social } = useTranslation("social");
  const { values, patch } = useForm<ComposerValues>();
  const mayConnect = useMay("brand.social.accounts");
  const { mediaKind: kind, accountIds } = values;
  const chosen = accounts.filter(({ id }) => accountIds.includes(id));
  const hasPostingTimes = chosen.every(({ supportsPostingSchedule }) => supportsPostingSchedule);
  const [today] = useState(() => new Date());
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  const isNew = !post;
  const accountsHint = isNew ? t("accountsHint") : post.composerGroupId && t("oneOfSeveral");
  return (
    <>
      <Field<number[]> name="accountIds" label={t("accounts")} hint={accountsHint}>
        {({ value, set }) =>
          accounts.length || value.length ? (
            <DraftAccountMultiSelect
              accounts={isNew ? accounts : chosen}
              value={value}
              onChange={set}
              maxSelected={isNew ? MOST_ACCOUNTS : 1}
              mediaKind={kind}
              disabled={!isNew}
            />
          ) : mayConnect ? (
            <Link to={`/brand/${brandId}/social/accounts`}>{t("noAccounts")}</Link>
          ) : (
            <p>{t("noAccounts")}</p>
          )
        }
      </Field>
      <SelectField<{ value: MediaKind; label: string }>
        name="mediaKind"
        label={t("mediaKind")}
        options={MEDIA_KINDS.map((value) => ({ value, label: t(`mediaKinds.${value}`) }))}
      />
      {(kind !== "text" || values.media.length > 0) && <MediaField kind={kind} />}
      {hasCover(kind) && <UploadField name="coverUrl" label={t("cover")} filetype="image" />}
      {kind === "reel" && <CheckboxField name="shareToFeed" label={t("shareToFeed")} />}
      <CaptionField brandId={brandId} />
      {hasCollaborators(values, accounts) && (
        <TagsField allowSpaces={false} name="collaborators" label={t("collaborators")} hint={t("collaboratorsHint")} />
      )}
      <FieldRow>
        <RadioField<ComposerValues["context"]>
          name="context"
          label={t("planning.context")}
          options={[
            { value: "brand", label: t("planning.contexts.brand") },
            {
              value: "event",
              label: t("planning.contexts.event"),
              component: (
                <EventField
                  brandId={brandId}
                  name="eventId"
                  ariaLabel={t("planning.event")}
                  hint={social("postSales.trackedLinkNote")}
                />
              ),
            },
            {
              value: "series",
              label: t("planning.contexts.series"),
              component: <SeriesField brandId={brandId} name="seriesId" ariaLabel={t("planning.series")} />,
            },
          ]}
        />
        <SelectField
          name="intent"
          label={t("planning.intent")}
          options={PUBLISHING_INTENTS.map((value) => ({ value, label: t(`planning.intents.${value}`) }))}
        />
      </FieldRow>
      {values.context === "event" && <UnpublishedNotice eventId={values.eventId} />}
      <RadioField<ComposerValues["schedule"]>
        name="schedule"
        label={t("schedule.label")}
        options={[
          { value: "now", label: t("schedule.now") },
          { value: "next_slot", label: t("schedule.next_slot"), disabled: !hasPostingTimes },
          {
            value: "pick",
            label: t("schedule.pick"),
            component: (
              <DateField
                name="scheduledAt"
                label={t("schedule.date")}
                hint={t("schedule.timezone", { timezone: timeZone })}
                withTime
                usualTime="10:00"
                minDate={today}
              />
            ),
          },
        ]}
      />
      <BestTimes brandId={brandId} values={values} onUse={(scheduledAt) => patch({ schedule: "pick", scheduledAt })} />
    </>
  );
}

const IMPROVE = "Make this caption clearer and more inviting. Keep its facts, names and links.";

function CaptionField({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer" });
  const { values, patch } = useForm<ComposerValues>();
  const [isAssisted, setAssisted] = useState(false);
  const improve = useContentAssistant(brandId, "improve", useAssistantWords());
  const { caption, context, eventId, accountIds, mediaKind, contentJobId } = values;
  const event = context === "event" ? eventId : "";
  const { put, undo } = useReadyText<Pick<ComposerValues, "caption" | "contentJobId">>();
  const use = (text: string, jobId: string) => put({ caption: text, contentJobId: jobId });
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <TextAreaField
        name="caption"
        label={t("caption")}
        rows={6}
        placeholder={t("captionPlaceholder")}
        // What was typed meanwhile would go with the old caption.
        disabled={improve.isPending}
        // Whoever starts afresh writes without the assistant.
        onChange={(text) => !text && contentJobId && patch({ contentJobId: "" })}
        hint={t("characterCount", { count: caption.length, max: LONGEST_CAPTION })}
      />
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          variant="tertiary"
          size="sm"
          startIcon={<Icon name="intelligence" size={16} />}
          onClick={() => setAssisted(true)}
        >
          {t("suggest.title")}
        </Button>
        {caption.trim() && (
          <Button
            variant="tertiary"
            size="sm"
            isLoading={improve.isPending}
            onClick={() => {
              const about = { eventId: Number(event) || undefined, accountId: accountIds[0] };
              void improve({ text: caption, instruction: IMPROVE, ...about }).then(
                ({ id, result }) => use(result.improved, id),
                () => {},
              );
            }}
          >
            {t("improve")}
          </Button>
        )}
        {undo}
      </div>
      {isAssisted && (
        <CaptionAssistant
          brandId={brandId}
          eventId={event}
          accountId={accountIds[0]}
          mediaKind={mediaKind}
          onUse={use}
          onClose={() => setAssisted(false)}
        />
      )}
    </div>
  );
}
