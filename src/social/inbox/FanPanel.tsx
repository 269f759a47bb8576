/*
 * Shows who the other side of an inbox conversation is: a profile card, their orders if they are
 * linked to a customer, and their comments. Everything comes from one `InboxFanContext` that the
 * caller has already loaded, so nothing is fetched for the cards themselves. `FanPanel` owns the
 * two pieces of state, the open story and the linking dialog, and hands the profile card callbacks
 * to set them; a callback left undefined removes its button. Orders and comments are both
 * `StoryItem`s, drawn by two row components that leave out whatever facts an item lacks.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Card } from "@/kit/layout/Card";
import { toIsoText } from "@/kit/values/relative-time";
import { fanName } from "../fans/fan-name";
import { storyAddress, storyMoney, type StoryItem } from "../fans/fan-story";
import { FanStoryDrawer, type FanPreview } from "../fans/later-story";
import { LinkCustomerDialog } from "../fans/LinkCustomerDialog";
import { AudienceInsightBadges } from "../accounts/SocialBadges";
import { canLinkCustomer, type InboxFanContext } from "./inbox";

interface FanPanelProps {
  brandId: string;
  context: InboxFanContext;
}

/** Whom the brand is writing to, with what they bought and commented. */
export function FanPanel({ brandId, context }: FanPanelProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "fanContext" });
  // Holds the fan to be shown and is at the same time the sign that the drawer is open, so
  // clearing it closes the drawer.
  const [story, setStory] = useState<FanPreview>();
  // Set to true only through `onLink`, which is passed only when there is a `socialUserId`. The
  // non-null assertion at the dialog rests on that, so another way of opening it would need the
  // same check.
  const [isLinking, setLinking] = useState(false);
  // `availability` tells for orders and comments whether they could be read, which an empty list
  // alone can't tell.
  const { fan, identity, availability, orders, comments } = context;
  // The story and the linking both need this id. Without it the panel still shows the profile and
  // the lists, but offers neither action.
  const { socialUserId } = fan;
  // Tells that the list goes on beyond the items given here. With `hasMore` false it returns
  // false, which React renders as nothing.
  const more = (hasMore: boolean) => hasMore && <p className="tw:text-xs tw:text-ink-soft">{t("more")}</p>;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <FanProfileCard
        brandId={brandId}
        fan={fan}
        identity={identity}
        onViewStory={socialUserId ? () => setStory({ ...fan, socialUserId }) : undefined}
        onLink={socialUserId && canLinkCustomer(context) ? () => setLinking(true) : undefined}
      />
      {identity.state === "linked" && (
        <Card title={t("orders")} contentClassName="tw:flex tw:flex-col tw:gap-3">
          {orders.items.map((item) => (
            <FanContextOrderRow key={item.id} brandId={brandId} item={item} />
          ))}
          {!orders.items.length && <Nothing isRead={availability.orders} text={t("noOrders")} />}
          {more(orders.hasMore)}
        </Card>
      )}
      <Card title={t("comments")} contentClassName="tw:flex tw:flex-col tw:gap-3">
        {comments.items.map((item) => (
          <FanContextCommentRow key={item.id} brandId={brandId} item={item} />
        ))}
        {!comments.items.length && <Nothing isRead={availability.comments} text={t("noComments")} />}
        {more(comments.hasMore)}
      </Card>
      {story && <FanStoryDrawer brandId={brandId} fan={story} onClose={() => setStory(undefined)} />}
      {isLinking && (
        <LinkCustomerDialog brandId={brandId} fan={{ ...fan, id: socialUserId! }} onClose={() => setLinking(false)} />
      )}
    </div>
  );
}

/**
 * Keeps "there are none" apart from "we couldn't look": the given text appears only if the source
 * was read, otherwise a note says that it is unavailable. Callers use it only for an empty list.
 */
function Nothing({ isRead, text }: { isRead: boolean; text: string }) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "fanContext" });
  return <p className="tw:text-sm tw:text-ink-soft">{isRead ? text : t("unavailable")}</p>;
}

/**
 * The two callbacks are optional on purpose: their absence, and not a disabled flag, is how the
 * panel says that an action can't be offered.
 */
interface FanProfileCardProps {
  brandId: string;
  fan: InboxFanContext["fan"];
  identity: InboxFanContext["identity"];
  onViewStory?: () => void;
  onLink?: () => void;
}

/**
 * The card draws what it is given and keeps no state. The linked badge is left out for a ticket
 * buyer, whose flag goes to `AudienceInsightBadges` with the rest of the fan. An identity that is
 * neither linked nor unlinked gets no badge about linking, and `empty:hidden` then removes the
 * row's gap if no other badge is drawn.
 */
function FanProfileCard({ brandId, fan, identity, onViewStory, onLink }: FanProfileCardProps) {
  const { t } = useTranslation("socialInbox");
  const { t: story } = useTranslation("socialFanStory");
  const format = useFormat();
  const mayOpenFans = useMay("brand.social.fans");
  // The handle gets a line of its own only if the fan has both a name and a username, so a fan
  // with just one of them isn't shown twice.
  const name = fanName(fan, t("unknownFan"));
  // Compared with null further down, so a fan with 0 followers still gets the line and only an
  // unknown count drops it.
  const { followerCount } = fan;
  return (
    <Card title={t("profile.title")} contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-3">
      <div className="tw:flex tw:min-w-0 tw:items-center tw:gap-3">
        <InlineAvatar ariaHidden name={name} imageUrl={fan.profilePictureUrl} size={40} />
        <div className="tw:min-w-0 tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
          <p className="tw:text-base tw:font-medium tw:text-ink">{name}</p>
          {fan.name && fan.username && <p>@{fan.username}</p>}
          {followerCount !== null && (
            <p>{t("profile.followers", { count: followerCount, formatted: format.number(followerCount) })}</p>
          )}
        </div>
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-1 tw:empty:hidden">
        <AudienceInsightBadges {...fan} />
        {identity.state === "linked" && !fan.isTicketBuyer && (
          <Badge size="small" variant="success" text={t("profile.linkedCustomer")} />
        )}
        {identity.state === "unlinked" && <Badge size="small" text={t("profile.notLinked")} />}
      </div>
      {onViewStory && (
        <Button
          variant="tertiary"
          className="tw:w-full"
          aria-label={story("viewFor", { fan: name })}
          onClick={onViewStory}
        >
          {story("view")}
        </Button>
      )}
      {onLink && (
        <Button variant="tertiary" className="tw:w-full" onClick={onLink}>
          {t("profile.link")}
        </Button>
      )}
      {mayOpenFans && (
        <Link to={`/brand/${brandId}/social/fans`} className="tw:link tw:text-sm">
          {t("profile.openFans")}
        </Link>
      )}
    </Card>
  );
}

/**
 * Orders and comments share this one item type, so each row picks the fields that matter to it and
 * must expect them to be null.
 */
interface FanContextRowProps {
  brandId: string;
  item: StoryItem;
}

const ROW = "tw:flex tw:flex-col tw:items-start tw:gap-1 tw:text-sm tw:text-ink-soft";

/**
 * An order without an event name is titled as covering several events. The link appears only if
 * the destination is an order, since `storyAddress` can lead to other sections as well.
 */
function FanContextOrderRow({ brandId, item }: FanContextRowProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "fanContext" });
  const format = useFormat();
  const { event, ticketCount, destination, occurredAt, state } = item;
  // Entries that don't apply become falsy and are filtered out before joining, so no separator is
  // left dangling. An order for 2 tickets without a start date gives the tickets, a dot and the
  // money. `ticketCount` is compared with null so that 0 would still be told.
  const facts = [
    event?.startsAt && format.venueDay(event.startsAt),
    ticketCount !== null && t("tickets", { count: ticketCount }),
    storyMoney(item.money, format, "gross"),
  ];
  return (
    <div className={ROW}>
      <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium tw:text-ink">
        {event?.name || t("severalEvents")}
        {state && (
          <StatusBadge size="small" status={state} texts="socialFanStory:story.state" exceptions={{ open: "silver" }} />
        )}
      </p>
      <p>{facts.filter(Boolean).join(" · ")}</p>
      {occurredAt && <p>{t("orderedAt", { time: format.relative(occurredAt) })}</p>}
      {destination?.section === "order" && (
        <Link to={storyAddress(brandId, destination)} className="tw:link">
          {t("openOrder")}
        </Link>
      )}
    </div>
  );
}

/**
 * The picture and the caption each depend on the post having them, and the comment stands without
 * either. If there is no excerpt, the name of its state is shown in its place, or nothing where
 * that state has no text.
 */
function FanContextCommentRow({ brandId, item }: FanContextRowProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "fanContext" });
  const { t: story } = useTranslation("socialFanStory", { keyPrefix: "story.state" });
  const format = useFormat();
  // The item's destination says where the comment can be found, but the link also needs this
  // permission, so that it doesn't lead to a page the user can't open.
  const mayOpenComments = useMay("brand.social.comments");
  // `state` serves twice: as the fallback text, and to tell `storyAddress` whether the comment is
  // hidden.
  const { post, excerpt, state, occurredAt, destination } = item;
  return (
    <div className="tw:flex tw:items-start tw:gap-2">
      {post?.thumbnailUrl && (
        <img src={post.thumbnailUrl} alt="" loading="lazy" className="tw:size-9 tw:rounded-tag tw:object-cover" />
      )}
      <div className={ROW}>
        {post?.captionExcerpt && <p className="tw:line-clamp-1">{t("onPost", { caption: post.captionExcerpt })}</p>}
        <p className="tw:line-clamp-2 tw:wrap-anywhere tw:text-ink">{excerpt || story(state, { defaultValue: "" })}</p>
        <time dateTime={toIsoText(occurredAt)} title={format.moment(occurredAt)}>
          {format.relative(occurredAt)}
        </time>
        {destination?.section === "comments" && mayOpenComments && (
          <Link to={storyAddress(brandId, destination, state === "hidden")} className="tw:link">
            {t("showInComments")}
          </Link>
        )}
      </div>
    </div>
  );
}
