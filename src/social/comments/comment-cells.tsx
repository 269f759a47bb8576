/*
 * Renders the two cells of a comment's row. The first joins the writer's name, handle, followers
 * and badges with the text and the post; the second shows the time and the badges for its state.
 * Both are drawn from the comment alone, apart from the account and the scam mark, which the table
 * works out and hands in. The badge for the message window appears only while no direct message
 * has been sent, since a comment allows just one.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { StatusPill } from "@/kit/badges/StatusPill";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { PortalTooltip } from "@/kit/popups/PortalTooltip";
import { toIsoText } from "@/kit/values/relative-time";
import { PostLine } from "../posts/PostLine";
import { recentTime } from "./recent-time";
import { dmWindowDaysLeft } from "./replies";
import type { SocialAccount } from "../accounts/social-accounts";
import { AudienceInsightBadges, SentimentBadge } from "../accounts/SocialBadges";
import { fanNameOf, wasMessaged, type SocialComment } from "./comments";

interface FanCellProps {
  comment: SocialComment;
  /** Shown where the brand has several. */
  account?: SocialAccount;
}

/** Who wrote what, and under which post. */
export function FanCell({ comment, account }: FanCellProps) {
  // Two catalogues are in use: the comments' own words, and the wording for followers that other
  // lists of fans share.
  const { t } = useTranslation("socialComments");
  const { t: social } = useTranslation("social", { keyPrefix: "audienceIdentity" });
  const format = useFormat();
  const { user, text } = comment;
  const name = fanNameOf(comment, t);
  // `||` also passes over an empty username in the profile and takes the one stored with the
  // comment.
  const handle = user?.username || comment.username;
  // The handle is added only beside a real name; without one, `fanNameOf` has just the username to
  // go by and the handle could repeat it. The `typeof` test lets a count of 0 show but skips one
  // that isn't known.
  return (
    <div className="tw:flex tw:min-w-0 tw:items-start tw:gap-3">
      <InlineAvatar name={name} imageUrl={user?.profilePictureUrl} size={32} ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <span className="tw:font-medium tw:text-ink">{name}</span>
          {user?.name && handle && <span className="tw:text-sm tw:text-ink-soft">@{handle}</span>}
          {typeof user?.followerCount === "number" && (
            <span className="tw:text-sm tw:text-ink-soft">
              {social("followers", { formatted: format.number(user.followerCount) })}
            </span>
          )}
          {user && <AudienceInsightBadges {...user} />}
        </p>
        <PortalTooltip content={text}>
          <span className="tw:line-clamp-2 tw:wrap-anywhere tw:text-ink">{text}</span>
        </PortalTooltip>
        <PostLine account={account} post={comment.media} fallback={t("postFallback")} />
      </div>
    </div>
  );
}

/** When it was written, how it sounds, and what can still be done. */
export function MetaCell({ comment, isPossibleScam }: { comment: SocialComment; isPossibleScam: boolean }) {
  // `isPossibleScam` comes from the assistant's suggestions and not from the comment, so it is a
  // separate prop.
  const { t } = useTranslation("socialComments");
  const format = useFormat();
  const { commentedAt, sentiment, isHidden } = comment;
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-1.5">
      <time
        dateTime={toIsoText(commentedAt)}
        title={format.moment(commentedAt)}
        className="tw:w-full tw:text-sm tw:text-ink-soft"
      >
        {recentTime(commentedAt, format)}
      </time>
      {isPossibleScam && <Badge size="small" variant="pending" text={t("status.possibleScam")} />}
      <SentimentBadge sentiment={sentiment} />
      {!wasMessaged(comment) && <DmWindowBadge comment={comment} />}
      {isHidden && <Badge size="small" text={t("status.hidden")} />}
    </div>
  );
}

/**
 * Turns the days left into an open or a closed pill. The caller must rule out comments that were
 * already messaged, because this looks only at the window.
 */
function DmWindowBadge({ comment }: { comment: SocialComment }) {
  const { t } = useTranslation("socialComments", { keyPrefix: "dmWindow" });
  // Part of a day counts as a whole one: a comment written 6 days and 1 hour ago has 23 hours left
  // and gives 1. Zero means closed.
  const count = dmWindowDaysLeft(comment);
  const text = count ? t("open", { count }) : t("closed");
  // The pill has room for the compact label only, so the full sentence goes into the tooltip and
  // the accessible name.
  return (
    <span title={text} className="tw:inline-flex tw:max-w-full">
      <StatusPill
        readOnly
        value={count ? "open" : "closed"}
        options={[
          { value: "open", label: t("openCompact", { count }), tone: "mint" },
          { value: "closed", label: t("closedCompact"), tone: "muted" },
        ]}
        ariaLabel={text}
      />
    </span>
  );
}
