/*
 * Lays out a person as an avatar, a name with an optional visits badge, an email, a note and a
 * context menu. It works from props alone, and a line whose value is missing is left out rather
 * than drawn empty.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { CustomContextMenu, type MenuItem } from "../actions/CustomContextMenu";
import { CustomerVisitsBadge } from "../badges/CustomerVisitsBadge";
import { InlineAvatar } from "../display/InlineAvatar";
import { mailTo } from "../values/email-address";

interface PersonCellProps {
  /**
   * Decides the avatar size when none is given: 30 for condensed, otherwise 40.
   */
  variant?: "default" | "condensed";
  name: string;
  email?: string | null;
  /** Lets the user write to the person; not in a row that opens something itself. */
  isEmailLink?: boolean;
  /**
   * An empty string counts as no picture, so the one from fbUserId is tried next.
   */
  imageUrl?: string | null;
  /** Finds a picture when there is no other. */
  fbUserId?: string | null;
  /** Shows whether the person is new or returning. */
  eventsAttended?: number | null;
  /**
   * Reaches the badge, which shows for any eventsAttended that is neither null nor undefined; 0 is
   * therefore shown too.
   */
  eventsAttendedLabel?: string;
  /**
   * The translated "firstVisit" text stands in when this is left out; an empty string is passed on
   * as it is.
   */
  newBadgeText?: string;
  /** One more small line. */
  note?: ReactNode;
  menuItems?: readonly MenuItem[];
  avatarSize?: number;
  avatarColor?: string;
}

/**
 * Encoding keeps an id that holds a slash or a question mark from changing the path or the query
 * of the address.
 */
const profilePicture = (userId: string) =>
  `https://graph.facebook.com/${encodeURIComponent(userId)}/picture?type=square`;

/** A person in a table or list. */
export function PersonCell({
  variant = "default",
  name,
  email,
  isEmailLink,
  imageUrl,
  fbUserId,
  eventsAttended,
  eventsAttendedLabel,
  newBadgeText,
  note,
  menuItems = [],
  avatarSize = variant === "condensed" ? 30 : 40,
  avatarColor,
}: PersonCellProps) {
  const { t } = useTranslation();
  return (
    <div className="tw:flex tw:min-w-0 tw:items-center tw:gap-2.5">
      <InlineAvatar
        ariaHidden
        name={name}
        imageUrl={imageUrl || (fbUserId && profilePicture(fbUserId))}
        size={avatarSize}
        color={avatarColor}
      />
      <div className="tw:min-w-0 tw:flex-1">
        <div className="tw:flex tw:items-center tw:gap-2">
          <span className="tw:truncate tw:font-medium">{name}</span>
          {eventsAttended != null && (
            <CustomerVisitsBadge
              eventsAttended={eventsAttended}
              eventsAttendedLabel={eventsAttendedLabel}
              newBadgeText={newBadgeText ?? t("firstVisit")}
            />
          )}
        </div>
        {email && (
          <div title={email} className="tw:truncate tw:text-xs tw:text-ink-soft">
            {isEmailLink ? (
              <a href={mailTo(email)} className="tw:link">
                {email}
              </a>
            ) : (
              email
            )}
          </div>
        )}
        {note && <div className="tw:truncate tw:text-xs tw:text-ink-faint">{note}</div>}
      </div>
      <CustomContextMenu items={menuItems} name={name} />
    </div>
  );
}
