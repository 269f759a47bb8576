/*
 * Shows suggested messages as cards that can be approved, edited or dismissed. Each card works out
 * its facts and the fitting kind of approval from the proposal. Approving and editing are one
 * write, `approve`, whose action decides the request body, the question asked first and where the
 * user lands. Both writes refresh what lies under the brand's messaging path, and they block each
 * other while one is running.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { id, optional, readAnswer, record, text } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { showToast } from "@/kit/popups/toast";
import { audienceLabelOf } from "../audience-rules";
import { ProposedReach } from "../automations/ProposedReach";
import { TextPrice } from "../automations/TextPrice";
import { useMessagingPaths } from "./design-editor-slot";
import { messagingPath } from "./messaging-api";
import type { MessagingSuggestion } from "./messaging-records";
import { useEventScope } from "./useEventScope";

/**
 * Any part may be missing: without `campaign` the card leads to the automations, and without
 * `needsAttention` the approval is reported as done.
 */
const Approval = record({
  campaign: optional(record({ id })),
  automation: optional(record({ id })),
  needsAttention: optional(record({ message: text })),
});

function SuggestionCard({ brandId, suggestion }: { brandId: string; suggestion: MessagingSuggestion }) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const goOn = useGoOn();
  const scopeOf = useEventScope();
  const { basePath, event } = useMessagingPaths(brandId);
  const { proposal, estimatedAudience: count } = suggestion;
  const pathTo = (action: string) => messagingPath(brandId, "suggestions", suggestion.id, action);
  const refreshes = { path: messagingPath(brandId) };
  const audience = proposal.audience && audienceLabelOf(t, { audience: proposal.audience, audienceLabel: "" });
  const time = proposal.sendAt && t("list.scheduledFor", { time: format.moment(proposal.sendAt) });
  // Null means there is no estimate and drops the figure; an estimate of 0 is still shown.
  const people = count !== null && t("editor.audience.estimate", { count, formatted: format.number(count) });
  // Missing facts go together with their separator: an audience and a time without an estimate
  // give two parts with one dot between them.
  const facts = [audience, people, time].filter(Boolean).join(" · ");
  // A recipe comes before a time: with both, the action is `activate`. With only `sendAt` it is
  // `schedule`. With neither the value is falsy, which hides the approve button and leaves editing
  // and dismissing.
  const approval = proposal.recipe ? "activate" : proposal.sendAt && "schedule";

  const approve = useWrite({
    async write(action: string, attempt) {
      // Only `schedule` sends the time. For a draft it travels in the navigation state instead, so
      // nothing is scheduled by the request itself.
      const body = { action, ...(action === "schedule" && { scheduled_at: proposal.sendAt }) };
      return readAnswer(Approval, await apiClient.post(pathTo("approve"), body, attempt));
    },
    refreshes,
    // A draft returns no question. The other actions repeat the facts and add the reach for a
    // recipe, or the price part for a single message.
    confirm: (action) =>
      action === "draft"
        ? undefined
        : {
            title: t("suggestions.confirmTitle", { name: suggestion.title }),
            message: (
              <>
                <p>{facts}</p>
                {proposal.recipe ? (
                  <ProposedReach {...{ brandId, suggestion }} />
                ) : (
                  <TextPrice brandId={brandId} purpose={proposal.purpose} message={proposal} people={count} />
                )}
              </>
            ),
            confirmLabel: t("suggestions.approve"),
          },
    // `needsAttention` arrives in a successful answer, so it is checked here and not as a failure.
    // It also lifts the early return for `schedule`, so the user is taken to the campaign that
    // isn't ready.
    onSuccess({ campaign, needsAttention }, action) {
      if (needsAttention) showToast(needsAttention.message || t("editor.notReady"), "warning");
      else showToast(t(action === "draft" ? "suggestions.savedAsDraft" : "suggestions.approved"));
      // This page shows what is scheduled, and the automatic messages' own when they go out.
      if (action === "schedule" && !needsAttention) return undefined;
      // The composer reads `scheduledAt` from the location state to fill in its sending time, so
      // both places must use the same key.
      const state = { scheduledAt: proposal.sendAt };
      return goOn(campaign ? `${basePath}/campaigns/${campaign.id}` : `${basePath}/automations`, { state });
    },
  });
  const dismiss = useWrite({
    write: (_: void, attempt) => apiClient.post(pathTo("dismiss"), {}, attempt),
    refreshes,
    success: t("suggestions.dismissed"),
  });
  // One flag for both writes keeps a suggestion from being dismissed while its approval is still
  // on the way, and the other way round.
  const isBusy = approve.isPending || dismiss.isPending;

  // The edit button starts the `draft` action and is there only without a recipe. The line with
  // subject or text hides itself through `empty:hidden` when the proposal has neither.
  return (
    <NamedItem
      as="li"
      aria-label={suggestion.title}
      className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:border-line tw:p-4"
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
        {proposal.writtenByOrin && <Badge variant="orin" text={t("writtenByOrin")} />}
        {[t(`channel.${proposal.channel}`), !event && scopeOf(suggestion.event)].filter(Boolean).join(" · ")}
      </div>
      <h3 className="tw:text-base tw:font-semibold">{suggestion.title}</h3>
      <p className="tw:text-ink-soft">{suggestion.rationale}</p>
      <p className="tw:rounded-control tw:bg-canvas tw:px-3 tw:py-2 tw:empty:hidden">
        {proposal.subject || proposal.smsBody}
      </p>
      <p className="tw:grow tw:text-sm tw:text-ink-soft">{facts}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {approval && (
          <Button data-confirms variant="tertiary" size="sm" disabled={isBusy} onClick={() => approve.start(approval)}>
            {t("suggestions.approve")}
          </Button>
        )}
        {!proposal.recipe && (
          <Button data-confirms variant="tertiary" size="sm" disabled={isBusy} onClick={() => approve.start("draft")}>
            {t("suggestions.edit")}
          </Button>
        )}
        <Button data-confirms variant="ghost" size="sm" disabled={isBusy} onClick={() => dismiss.start()}>
          {t("suggestions.dismiss")}
        </Button>
      </div>
      {approve.dialog}
    </NamedItem>
  );
}

/**
 * The card stays when there are no suggestions, with the `empty` text as its subtitle, so its
 * walkthrough mark remains on the page.
 */
export function Suggestions({ brandId, suggestions }: { brandId: string; suggestions: MessagingSuggestion[] }) {
  const { t } = useTranslation("messaging", { keyPrefix: "suggestions" });
  return (
    <Card
      title={t("title")}
      subtitle={t(suggestions.length ? "subtitle" : "empty")}
      data-walkthrough="messaging-suite-suggestions"
    >
      {suggestions.length > 0 && (
        <ul className="tw:grid tw:gap-4 tw:lg:grid-cols-2">
          {suggestions.map((suggestion) => (
            <SuggestionCard key={suggestion.id} brandId={brandId} suggestion={suggestion} />
          ))}
        </ul>
      )}
    </Card>
  );
}
