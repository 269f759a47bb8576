/*
 * Shows one campaign in a panel and polls for it while it is in flight. `CampaignDetail` owns the
 * query and the action buttons and hands the loaded campaign to `Content`, which lays out its
 * status, progress, targets, times, message and recipients. Account, event and post names come
 * from queries of their own, so those parts stay blank or fall back to an id until they arrive.
 * The actions come from the caller, which also renders their dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useEvent } from "@/kernel/events/event-query";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { StatStrip } from "@/kit/display/StatStrip";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { accountPostsQuery } from "../posts/account-posts";
import { FocusedItemUnavailable } from "../frame/focused-item";
import { MessagePreview } from "../workflows/MessagePreview";
import { postLabel } from "../posts/PostMultiSelect";
import { socialAccountOptionLabel, socialAccountsQuery } from "../accounts/social-accounts";
import { campaignQuery, isInFlight, type SocialCampaign } from "./campaign";
import { CampaignRecipientsList } from "./CampaignRecipientsList";
import type { useCampaignActions } from "./useCampaignActions";

/**
 * Shows `sentStatus`, the field `Content` also tests for drafts and ended campaigns. `Progress`
 * animates its bar by `status` instead, so the two fields aren't interchangeable.
 */
export const CampaignStatusBadge = ({ campaign }: { campaign: SocialCampaign }) => (
  <StatusBadge status={campaign.sentStatus} texts="socialCampaigns:statuses" />
);

interface CampaignDetailProps {
  brandId: string;
  campaignId: number;
  /**
   * The page passes the same object it uses for its row menus, so a pending action disables the
   * buttons here too.
   */
  actions: ReturnType<typeof useCampaignActions>;
  onClose: () => void;
}

/** A campaign with its progress, and what came of it. */
export function CampaignDetail({ brandId, campaignId, actions, onClose }: CampaignDetailProps) {
  const { t } = useTranslation("socialCampaigns");
  const query = usePolledQuery(campaignQuery(brandId, campaignId), {
    // The answer is a list holding one campaign; the check for a missing one keeps an empty list
    // from reaching `isInFlight`. Polling runs every three seconds, with a limit of an hour.
    isBusy: ([campaign]) => !!campaign && isInFlight(campaign),
    every: 3000,
    limit: 3_600_000,
  });
  const campaign = query.data?.[0];
  // A 404 counts as gone even if an older copy is still cached: the actions disappear and a notice
  // takes the place of the content. Other failures are left to `LoadState`.
  const isGone = query.isError && failureStatus(query.error) === 404;
  const offered = campaign && !isGone ? actions.actionsOf(campaign) : [];
  return (
    <RecordPanel
      title={campaign?.name || t("detail.title")}
      onClose={onClose}
      actions={
        offered.length > 0 &&
        offered.map(({ action, label, onClick }) => (
          <Button
            key={action}
            data-confirms
            variant={action === "launch" || action === "resume" ? "primary" : "tertiary"}
            disabled={actions.isPending}
            onClick={onClick}
          >
            {action === "cancel" ? t("detail.cancel") : label}
          </Button>
        ))
      }
    >
      {isGone ? (
        <FocusedItemUnavailable onBack={onClose} />
      ) : (
        <LoadState of={query} failedTitle={t("detail.loadFailed")} isEmpty={() => false}>
          {([shown]) => <Content brandId={brandId} campaign={shown!} />}
        </LoadState>
      )}
    </RecordPanel>
  );
}

function Content({ brandId, campaign }: { brandId: string; campaign: SocialCampaign }) {
  const { t } = useTranslation("socialCampaigns");
  const { t: social } = useTranslation("social");
  const format = useFormat();
  const accounts = useQuery(socialAccountsQuery(brandId));
  const event = useEvent(campaign.eventId).data;
  const { accountId, eventId, scheduledAt, startedAt, completedAt, messageTemplate } = campaign;
  // Undefined while the accounts load, or when the campaign's account isn't among them; the
  // account item then has no value.
  const account = accounts.data?.find(({ id }) => id === accountId);
  // An ended campaign gets no notice about an unpublished event.
  const isOver = ["completed", "failed", "cancelled"].includes(campaign.sentStatus);
  // The planned time gives way to the real start as soon as there is one. Key order is display
  // order, empty times are skipped, and each key is also the name of its label under `detail`, so
  // renaming one needs a matching text.
  const times = { scheduledAt: startedAt ? null : scheduledAt, startedAt, completedAt };
  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <div>
        <CampaignStatusBadge campaign={campaign} />
      </div>
      {!isOver && <UnpublishedNotice eventId={eventId} />}
      {campaign.sentStatus !== "draft" && <Progress campaign={campaign} />}
      <DefinitionList>
        <DefinitionItem label={t("create.type")}>
          <Targets brandId={brandId} campaign={campaign} />
        </DefinitionItem>
        <DefinitionItem label={t("detail.account")}>
          {account && socialAccountOptionLabel(account, social)}
        </DefinitionItem>
        {!!eventId && (
          <DefinitionItem label={t("detail.event")}>
            <Link to={`/event/${eventId}`} className="tw:link">
              {event?.displayName ?? `#${eventId}`}
            </Link>
          </DefinitionItem>
        )}
        {Object.entries(times).map(
          ([name, time]) =>
            time && (
              <DefinitionItem key={name} label={t(`detail.${name}`)}>
                {format.moment(time)}
              </DefinitionItem>
            ),
        )}
      </DefinitionList>
      <MessagePreview message={messageTemplate} eventName={event?.displayName ?? null} eventId={eventId} />
      <CampaignRecipientsList brandId={brandId} campaignId={campaign.id} locale={format.locale} />
    </div>
  );
}

/** Whom a campaign messages, as it was chosen. */
function Targets({ brandId, campaign }: { brandId: string; campaign: SocialCampaign }) {
  const { t } = useTranslation("socialCampaigns");
  const { t: tierText } = useTranslation("socialGraph", { keyPrefix: "influencers.tiers" });
  const { campaignType, accountId, targetCriteria } = campaign;
  const { mediaId, keyword, commentIds, groupIds, tiers, minComments, purchased, excludeCustomers } = targetCriteria;
  // Runs just for criteria that name a post, so other campaigns don't fetch the account's posts.
  const posts = useQuery({ ...accountPostsQuery(brandId, accountId), enabled: !!mediaId });
  // Post ids are strings, hence the conversion. A post that isn't in the fetched list is simply
  // left out of the facts.
  const post = posts.data?.find(({ id }) => id === String(mediaId));
  // Absent criteria leave falsy entries, which are filtered out at the end. `minComments` and
  // `purchased` are compared with undefined because false is a real choice: `purchased: false`
  // means non-buyers and must still be shown. With `minComments: 3` and `purchased: false`, the
  // line has the type, the comment minimum and the non-buyers text, in that order.
  const facts = [
    t(`typeShort.${campaignType}`),
    post && postLabel(post.caption, t("create.posts.untitled")),
    keyword && t("detail.keyword", { keyword }),
    commentIds && t("create.commentsSelected", { count: commentIds.length }),
    groupIds && t("create.groupsSelected", { count: groupIds.length }),
    ...(tiers ?? []).map((tier) => tierText(`${tier}.label`)),
    minComments !== undefined && t("detail.minComments", { count: minComments }),
    purchased !== undefined && t(purchased ? "create.segmentPurchaseBuyers" : "create.segmentPurchaseNonBuyers"),
    excludeCustomers && t("create.fomoExclude"),
  ];
  return facts.filter(Boolean).join(" · ");
}

/** How many of its fans a campaign is through with, and how it went. */
function Progress({ campaign }: { campaign: SocialCampaign }) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "detail" });
  const format = useFormat();
  const { totalRecipients: total, sentCount, failedCount, skippedCount, clicksCount, ordersCount } = campaign;
  // Without a total there is nothing to measure against, and the share below would divide by zero.
  if (!total) return null;
  // Failed and skipped fans are dealt with too, so the bar can fill up without every message being
  // sent: 40 sent, 5 failed and 5 skipped out of 100 make 50 percent.
  const done = sentCount + failedCount + skippedCount;
  // Keys name the labels and set their order. Failures appear just when there are some, as
  // spreading `false` adds nothing.
  const figures = {
    sent: sentCount,
    skipped: skippedCount,
    ...(failedCount > 0 && { failed: failedCount }),
    clicks: clicksCount,
    orders: ordersCount,
  };
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <p className="tw:font-medium" aria-live="polite">
        {t("progress", { done: format.number(done), count: total, total: format.number(total) })}
      </p>
      <ProgressBar
        value={(done / total) * 100}
        animated={campaign.status === "running"}
        ariaLabel={t("progressLabel")}
      />
      <StatStrip
        ariaLabel={t("figures")}
        caption={skippedCount > 0 && t("skippedNote")}
        items={Object.entries(figures).map(([key, value]) => ({ key, label: t(key), value: format.number(value) }))}
      />
    </div>
  );
}
