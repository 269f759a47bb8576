/*
 * Renders the steps of the form that starts an event update: the texts, the choices and a summary
 * before sending. The steps hold no state of their own. Fields write to the surrounding form under
 * names such as `reason` and `options.loadReply`, and the summary reads the same values back
 * through `useForm`, so they have to stand inside a form of `EventUpdateInput`. The preview
 * supplies the figures for the choices and the summary.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { RadioField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { sentences } from "@/kit/values/sentences";
import type { EventUpdateInput, EventUpdatePreview } from "./event-updates";
import { platformKey } from "../accounts/social-accounts";

interface StepProps {
  preview: EventUpdatePreview;
}

/** A figure and the networks as the texts take them. */
function useCounts({ draftAccounts }: EventUpdatePreview) {
  const { t: social } = useTranslation("social");
  const format = useFormat();
  // Several accounts can be on one network, so the set keeps each name once. Two accounts on one
  // network and one on another count as 3 accounts but list two names.
  const names = new Set(draftAccounts.map(({ platform }) => social(platformKey(platform))));
  return {
    counted: (count: number) => ({ count, formatted: format.number(count) }),
    platforms: format.and([...names]),
  };
}

/**
 * The field names have to match the keys of `EventUpdateInput`, as the summary and the request
 * read them from there. Only the reason is required.
 */
export function WhatStep() {
  const { t } = useTranslation("socialEventUpdate", { keyPrefix: "what" });
  return (
    <>
      <TextAreaField name="reason" label={t("reason")} hint={t("reasonHint")} required isFirst />
      <TextAreaField name="fanAction" label={t("fanAction")} hint={t("fanActionHint")} rows={2} />
    </>
  );
}

export function ActionsStep({ preview }: StepProps) {
  const { t } = useTranslation("socialEventUpdate", { keyPrefix: "actions" });
  const { counted, platforms } = useCounts(preview);
  // With 0 posts the switch is disabled and its hint says there is nothing to pause. The switch
  // for drafts does the same when no account would get one.
  const { total } = preview.promotionalPosts;
  const drafts = preview.draftAccounts.length;
  return (
    <>
      <ToggleField
        name="options.pausePromotionalPosts"
        label={t("pause")}
        hint={total ? t("pauseHint", counted(total)) : t("pauseNone")}
        disabled={!total}
      />
      <ToggleField
        name="options.draftUpdatePosts"
        label={t("draft")}
        hint={drafts ? t("draftHint", { ...counted(drafts), platforms }) : t("draftNone")}
        disabled={!drafts}
      >
        <RadioField<EventUpdateInput["options"]["draftDestination"]>
          name="options.draftDestination"
          label={t("destination")}
          options={[
            { value: "review_now", label: t("reviewNow") },
            { value: "assistant", label: t("assistant") },
          ]}
        />
      </ToggleField>
      <ToggleField name="options.loadReply" label={t("reply")} hint={t("replyHint")} />
    </>
  );
}

export function ReviewStep({ preview }: StepProps) {
  const { t } = useTranslation("socialEventUpdate", { keyPrefix: "review" });
  const { counted, platforms } = useCounts(preview);
  // These are the texts as typed. The summary trims them just as `start` does before sending, and
  // leaves out the row of a text that is blank.
  const { reason, fanAction, options } = useForm<EventUpdateInput>().values;
  // A switch counts only if there is something for it to act on. Switched on with 5 posts it gives
  // 5; switched on with none it gives 0, and the summary says that nothing is paused. Drafts
  // follow the same rule.
  const paused = options.pausePromotionalPosts ? preview.promotionalPosts.total : 0;
  const drafts = options.draftUpdatePosts ? preview.draftAccounts.length : 0;
  // Worked out in any case, but shown only behind the sentence about drafts, so it goes unseen
  // when there are none.
  const destination = t(options.draftDestination === "review_now" ? "draftsReviewNow" : "draftsAssistant");
  return (
    <>
      <p>{t("intro")}</p>
      <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
        <li>{paused ? t("paused", counted(paused)) : t("notPausing")}</li>
        <li>{drafts ? sentences(t("drafts", { ...counted(drafts), platforms }), destination) : t("noDrafts")}</li>
        <li>{t(options.loadReply ? "reply" : "noReply")}</li>
      </ul>
      <dl className="tw:flex tw:flex-col tw:gap-3 tw:rounded-control tw:bg-sunken tw:p-4">
        {[
          [t("reason"), reason.trim()],
          [t("fanAction"), fanAction.trim()],
        ]
          .filter(([, text]) => text)
          .map(([name, text]) => (
            <div key={name}>
              <dt className="tw:text-sm tw:text-ink-soft">{name}</dt>
              <dd className="tw:whitespace-pre-line tw:wrap-anywhere">{text}</dd>
            </div>
          ))}
      </dl>
      <p className="tw:text-sm tw:text-ink-soft">{t("safety")}</p>
    </>
  );
}
