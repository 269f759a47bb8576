/*
 * Shows a drawer with the shared history of a fan and the brand: who the fan is, what matters now,
 * and a timeline read page by page. It opens on the little that the caller already knows, and the
 * header fills in once `useFanStory` delivers the summary. That hook also holds the paging and
 * sorts out the kinds of error. Links inside lead to other screens, and following one closes the
 * drawer. Many texts are looked up by values from the server, with a fallback for most of those
 * that the catalogue may lack.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Timeline, TimelineItem, type TimelineTone } from "@/kit/display/Timeline";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { toIsoText } from "@/kit/values/relative-time";
import { fanName } from "./fan-name";
import { storyAddress, storyMoney } from "./fan-story";
import type { FanStory, StoryDestination, StoryIdentity, StoryItem, StoryKind } from "./fan-story";
import { SentimentBadge } from "../accounts/SocialBadges";
import { useFanStory } from "./useFanStory";

/** What is known of a fan before the story is read. */
export interface FanPreview {
  /**
   * The only field that must be there, as the story is read by it; the rest just fills the header
   * in the meantime.
   */
  socialUserId: number;
  username?: string | null;
  name?: string | null;
  profilePictureUrl?: string | null;
  followerCount?: number | null;
  isVerified?: boolean;
}

interface FanStoryDrawerProps {
  brandId: string;
  fan: FanPreview;
  onClose: () => void;
}

/** All that a fan and the brand have had to do with each other. Its texts stand in the `socialFanStory` catalogue. */
export function FanStoryDrawer({ brandId, fan, onClose }: FanStoryDrawerProps) {
  const { t } = useTranslation("socialFanStory");
  // The router gives each visited entry its own key, so this changes even if a link leads to the
  // same path with another query.
  const { key: place } = useLocation();
  // State keeps its first value, so `openedAt` remains the place where the drawer was opened.
  const [openedAt] = useState(place);
  // Its links may lead to something on the page below.
  const leave = useEffectEvent(onClose);
  // On the first run both keys are equal and nothing happens; any later navigation makes them
  // differ and closes the drawer. `leave` is an effect event, so it calls the latest `onClose`
  // without the effect running again whenever the caller passes a new function.
  useEffect(() => {
    if (place !== openedAt) leave();
  }, [place, openedAt]);
  // The key on `Story` remounts it for another fan or brand, so the state inside it, such as the
  // page reached, isn't carried over from one fan to the next.
  return (
    <Drawer
      open
      title={t("view")}
      onClose={onClose}
      panelClassName="tw:w-[560px]"
      isBodyTabStop
      className="tw:flex tw:flex-col tw:gap-5"
    >
      <Story key={`${brandId} ${fan.socialUserId}`} brandId={brandId} fan={fan} />
    </Drawer>
  );
}

/**
 * `summary` and `page` are used apart: the parts above the timeline depend on the first, the
 * entries on the second.
 */
function Story({ brandId, fan }: Omit<FanStoryDrawerProps, "onClose">) {
  const { t } = useTranslation("socialFanStory");
  const story = useFanStory(brandId, fan.socialUserId);
  const { summary, errorKind, pageNumber } = story;
  // These two errors replace the whole story, and the header falls back to the preview alone.
  // Other failures are left to `LoadState` below, which keeps the rest of the drawer in place.
  if (errorKind === "forbidden" || errorKind === "missing")
    return (
      <>
        <FanHeader fan={fan} />
        <EmptyState iconName="lock" title={t(`errors.${errorKind}`)} description={t(`errors.${errorKind}Body`)} />
      </>
    );
  // The paging buttons stand outside `LoadState`, so they don't depend on the current page having
  // loaded. They are left out altogether if there is nothing newer or older, and otherwise the one
  // that leads nowhere is disabled.
  return (
    <>
      <FanHeader fan={fan} story={summary} />
      {summary && <Availability of={summary.availability} />}
      {summary && <WhatMattersNow brandId={brandId} now={summary.whatMattersNow} />}
      <LoadState
        of={story.page}
        failedTitle={t("errors.loadFailed")}
        isEmpty={(page) => !page.story.items.length}
        empty={<EmptyState iconName="clock-2" title={t("story.empty")} description={t("story.emptyBody")} />}
      >
        {(page) => (
          <Timeline ariaLabel={t("story.ariaLabel")}>
            {page.story.items.map((item) => (
              <StoryEntry key={item.id} brandId={brandId} item={item} identity={page.identity} />
            ))}
          </Timeline>
        )}
      </LoadState>
      {(story.canLoadNewer || story.canLoadOlder) && (
        <nav aria-label={t("story.pages")} className="tw:flex tw:items-center tw:justify-between tw:gap-2">
          <Button variant="tertiary" size="sm" disabled={!story.canLoadNewer} onClick={story.loadNewer}>
            {t("story.newer")}
          </Button>
          <span className="tw:text-sm tw:text-ink-soft">{t("story.page", { page: pageNumber })}</span>
          <Button variant="tertiary" size="sm" disabled={!story.canLoadOlder} onClick={story.loadOlder}>
            {t("story.older")}
          </Button>
        </nav>
      )}
    </>
  );
}

/**
 * Merges the preview with the story. `story` is missing while it loads and where it can't be read,
 * so each value needs a way to do without it.
 */
function FanHeader({ fan, story }: { fan: FanPreview; story?: FanStory }) {
  const { t } = useTranslation("socialFanStory", { keyPrefix: "identity" });
  const format = useFormat();
  // `||` is meant for texts: an empty name in the story gives way to the one from the preview.
  const name = story?.fan.name || fan.name;
  const username = story?.fan.username || fan.username;
  const shown = fanName({ name, username }, t("unknownFan"));
  // The empty object makes `state` undefined before the story is there, which leaves out the line
  // about the link to a customer.
  const { state, displayName } = story?.identity ?? {};
  // `isVerified` is merged with `??`, unlike the texts: a false in the story is an answer and
  // overrides a true from the preview. The follower count comes from the preview only. The line
  // below the name hides itself if it has neither a handle nor a count.
  return (
    <header className="tw:flex tw:items-start tw:gap-3">
      <InlineAvatar
        name={shown}
        imageUrl={story?.fan.profilePictureUrl || fan.profilePictureUrl}
        size={56}
        ariaHidden
      />
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:items-start tw:gap-1">
        <h3 className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-lg tw:font-semibold tw:wrap-anywhere">
          {shown}
          {(story?.fan.isVerified ?? fan.isVerified) && (
            <Badge size="small" variant="tertiary" iconName="check-rounded" text={t("verified")} />
          )}
        </h3>
        <p className="tw:flex tw:flex-wrap tw:gap-x-2 tw:text-sm tw:text-ink-soft tw:empty:hidden">
          {name && username && <span>@{username}</span>}
          {typeof fan.followerCount === "number" && (
            <span>{t("followers", { count: fan.followerCount, formatted: format.number(fan.followerCount) })}</span>
          )}
        </p>
        {state && (
          <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm">
            <Badge size="small" variant={state === "linked" ? "success" : "silver"} text={t(state)} />
            {displayName}
          </p>
        )}
      </div>
    </header>
  );
}

/**
 * Tells which sources the story had to do without, so that a gap in the timeline isn't taken for a
 * lack of contact.
 */
function Availability({ of }: { of: FanStory["availability"] }) {
  const { t } = useTranslation("socialFanStory", { keyPrefix: "availability" });
  // Anything but "available" is listed, including a status that this code doesn't know.
  const missing = Object.entries(of).filter(([, status]) => status !== "available");
  if (!missing.length) return null;
  return (
    <Callout>
      <strong>{t("title")}</strong>
      <ul className="tw:pl-4">
        {missing.map(([source, status]) => {
          // A source without a translation is shown by its raw key. A status without one gets the
          // general "unavailable" sentence, with the same source filled in.
          const named = { source: t(`source.${source}`, { defaultValue: source }) };
          return (
            <li key={source}>{t(`status.${status}`, { ...named, defaultValue: t("status.unavailable", named) })}</li>
          );
        })}
      </ul>
    </Callout>
  );
}

interface DestinationLinkProps {
  brandId: string;
  /**
   * Null where there is nowhere to lead; no link is drawn then.
   */
  destination: StoryDestination | null;
  isHiddenComment?: boolean;
}

/** Leads to where something lives, for those who may go there. */
function DestinationLink({ brandId, destination, isHiddenComment }: DestinationLinkProps) {
  const { t } = useTranslation("socialFanStory", { keyPrefix: "destination" });
  // All three permissions are asked for on each render, before the early return, because hooks
  // must run in the same order every time. Orders need no permission here.
  const mayOpen = {
    comments: useMay("brand.social.comments"),
    inbox: useMay("brand.social.inbox"),
    campaigns: useMay("brand.social.campaigns"),
    order: true,
  };
  // A section without an entry in `mayOpen` is treated like one that isn't allowed.
  if (!destination || !mayOpen[destination.section]) return null;
  return (
    <Link to={storyAddress(brandId, destination, isHiddenComment)} className="tw:link tw:self-start">
      {t(destination.section)}
    </Link>
  );
}

/**
 * Picks out the one thing that calls for attention. A kind that the catalogue doesn't know still
 * gets a card, with the wording for "other".
 */
function WhatMattersNow({ brandId, now }: { brandId: string; now: FanStory["whatMattersNow"] }) {
  const { t } = useTranslation("socialFanStory", { keyPrefix: "whatMatters" });
  const { t: time } = useTranslation("socialFanStory", { keyPrefix: "time" });
  const format = useFormat();
  const { kind, event, occurredAt, replyUntil, destination } = now;
  // An absent kind and the explicit "none" both leave the card out.
  if (!kind || kind === "none") return null;
  const unknown = { fallback: time("unknown") };
  // The date depends on the kind. An upcoming event shows its start through `venueTime`, a reply
  // window shows when it ends, and all else shows when it occurred. If the start or the end is
  // missing, `occurredAt` steps in, and if that can't be shown either, the text for an unknown
  // time.
  const date =
    kind === "upcoming_event" && event?.startsAt
      ? format.venueTime(event.startsAt, unknown)
      : format.moment((kind === "reply_window" && replyUntil) || occurredAt, unknown);
  return (
    <section
      aria-label={t("title")}
      className="tw:flex tw:flex-col tw:gap-1.5 tw:rounded-card tw:border tw:border-accent-line tw:bg-accent-soft tw:p-4"
    >
      <h4 className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:font-semibold">
        {t("title")}
        <Badge size="small" variant="orin" text={t(`kind.${kind}`, { defaultValue: t("kind.other") })} />
      </h4>
      {event?.name && <p className="tw:font-medium">{event.name}</p>}
      <p className="tw:text-sm">{t(`description.${kind}`, { date, defaultValue: t("description.other", { date }) })}</p>
      {event?.venueName && <p className="tw:text-sm tw:text-ink-soft">{event.venueName}</p>}
      <DestinationLink brandId={brandId} destination={destination} />
    </section>
  );
}

/**
 * Typed over every `StoryKind`, so a new kind doesn't compile until it has a look. `StoryEntry`
 * relies on this and looks up without a fallback.
 */
const LOOKS: Record<StoryKind, { tone: TimelineTone; icon: IconName }> = {
  comment: { tone: "accent", icon: "chat-bubble" },
  message: { tone: "accent", icon: "messaging" },
  mention: { tone: "accent", icon: "person" },
  campaign: { tone: "neutral", icon: "send" },
  order: { tone: "success", icon: "ticket" },
  check_in: { tone: "success", icon: "check-in" },
};

/**
 * Draws one entry. The fields are shared by all kinds, so each part appears only if the item has
 * it: an order may bring an amount, a comment an excerpt and a sentiment.
 */
function StoryEntry({ brandId, item, identity }: { brandId: string; item: StoryItem; identity: StoryIdentity }) {
  const { t } = useTranslation("socialFanStory", { keyPrefix: "story" });
  const { t: time } = useTranslation("socialFanStory", { keyPrefix: "time" });
  const format = useFormat();
  const { kind, occurredAt, state, stateBasis, direction, relationship, identityBasis, sentiment, event } = item;
  const { tone, icon } = LOOKS[kind];
  const amount = storyMoney(item.money, format);
  // False in one case only: the identity is "not_permitted" and the basis is "linked_customer".
  // Naming the basis would then give away that the fan is linked to a customer, which the viewer
  // may not know. Either condition alone still lets the basis show.
  const isNamed = identity.state !== "not_permitted" || identityBasis !== "linked_customer";
  // An empty value stays empty, and one without a translation becomes empty too, so a raw server
  // word doesn't reach the reader.
  const word = (group: string, value: string) => value && t(`${group}.${value}`, { defaultValue: "" });
  // Empty and false parts are filtered out before joining, so with a direction and no relationship
  // there is no double dot.
  const meta = [
    word("direction", direction),
    word("relationship", relationship),
    isNamed && word("identityBasis", identityBasis),
  ];
  // The line with state and sentiment is hidden by its `empty` class if none of its parts draws
  // anything. A hidden comment is flagged to its link, as `storyAddress` takes that into account
  // when it builds the address.
  return (
    <TimelineItem
      tone={tone}
      title={
        <span className="tw:inline-flex tw:items-center tw:gap-1.5">
          <Icon name={icon} size={14} className="tw:text-ink-soft" />
          {t(`kind.${kind}`)}
        </span>
      }
      timestamp={
        <time dateTime={toIsoText(occurredAt)} title={format.moment(occurredAt, { fallback: time("unknown") })}>
          {format.relative(occurredAt, time("unknown"))}
        </time>
      }
      meta={meta.filter(Boolean).join(" · ")}
    >
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-1">
        {item.excerpt && <p className="tw:whitespace-pre-line tw:text-ink">{item.excerpt}</p>}
        {event?.name && <p className="tw:text-ink">{event.name}</p>}
        {amount && <p>{t("orderAmount", { amount })}</p>}
        {(state || sentiment) && (
          <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5 tw:text-xs tw:empty:hidden">
            {state && (
              <StatusBadge
                size="small"
                status={state}
                texts="socialFanStory:story.state"
                exceptions={{ open: "silver" }}
              />
            )}
            <SentimentBadge sentiment={sentiment} />
            {word("stateBasis", stateBasis)}
          </p>
        )}
        <DestinationLink
          brandId={brandId}
          destination={item.destination}
          isHiddenComment={kind === "comment" && state === "hidden"}
        />
      </div>
    </TimelineItem>
  );
}
