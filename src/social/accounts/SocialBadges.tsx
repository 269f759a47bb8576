/*
 * Small badges for networks, the sentiment of a message and the relation between a fan and the
 * brand. The sentiment table gives both the type and the colours, and a guard checks loose values
 * against the list before they are used to look anything up.
 */
import { useTranslation } from "react-i18next";
import { Badge, type BadgeProps, type BadgeVariant } from "@/kit/badges/Badge";
import { platformKey } from "./social-accounts";

/** The name of a network. */
export function PlatformBadge({ platform, label }: { platform: string; label?: string }) {
  // A given label wins over the translated network name, even an empty one, since ?? falls back
  // just on null and undefined.
  const { t } = useTranslation("social");
  return <Badge size="small" text={label ?? t(platformKey(platform))} />;
}

/**
 * Because of satisfies the keys stay literal, which lets Sentiment be derived from them while the
 * variants are still checked.
 */
const SENTIMENTS = {
  positive: "success",
  neutral: "silver",
  negative: "danger",
  frustrated: "pending",
  mixed: "tertiary",
} satisfies Record<string, BadgeVariant>;

export type Sentiment = keyof typeof SENTIMENTS;
/**
 * Written out by hand beside the table: a sentiment added there but not here compiles, yet the
 * guard turns it down and no badge appears.
 */
export const SENTIMENT_VALUES: readonly Sentiment[] = ["positive", "neutral", "negative", "frustrated", "mixed"];

/**
 * Accepts unknown input, so null or a word outside the list renders nothing instead of an
 * untranslated badge.
 */
const isSentiment = (value: unknown): value is Sentiment => SENTIMENT_VALUES.some((each) => each === value);

/** How a fan's words sound; nothing where that isn't known. */
export function SentimentBadge({ sentiment, size = "small" }: { sentiment: unknown; size?: BadgeProps["size"] }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "sentiment.labels" });
  return isSentiment(sentiment) ? <Badge size={size} variant={SENTIMENTS[sentiment]} text={t(sentiment)} /> : null;
}

interface AudienceInsightBadgesProps {
  isVerified?: boolean;
  /** Null where it isn't known. */
  followsAccount?: boolean | null;
  /**
   * Null or undefined counts as not following when the badges are picked.
   */
  accountFollowsUser?: boolean | null;
  isTicketBuyer?: boolean;
}

/** What a fan and the brand are to each other. */
export function AudienceInsightBadges(props: AudienceInsightBadgesProps) {
  const { isVerified, followsAccount, accountFollowsUser, isTicketBuyer } = props;
  const { t } = useTranslation("social", { keyPrefix: "audienceIdentity" });
  // The key serves as React key and as translation key, so it has to be unique within the row.
  const badge = (key: string, iconName: BadgeProps["iconName"], variant: BadgeVariant) => (
    <Badge key={key} size="small" variant={variant} iconName={iconName} text={t(key)} />
  );
  // At most one of the three follow badges appears. If both follow each other it is mutualFollow;
  // if followsAccount is true and accountFollowsUser is null, it is followsYou.
  const shown = [
    followsAccount && accountFollowsUser && badge("mutualFollow", "users", "success"),
    followsAccount && !accountFollowsUser && badge("followsYou", "check", "success"),
    accountFollowsUser && !followsAccount && badge("youFollow", "users", "tertiary"),
    isTicketBuyer && badge("ticketBuyer", "ticket", "success"),
    isVerified && badge("verifiedAccount", "check-rounded", "tertiary"),
  ].filter(Boolean);
  // Gives false when there is nothing to show, so no empty wrapper takes up space.
  return shown.length > 0 && <span className="tw:flex tw:flex-wrap tw:gap-1">{shown}</span>;
}
