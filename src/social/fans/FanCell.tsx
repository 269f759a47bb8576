/*
 * Shows a fan in a list: avatar, name and platform, then a line of facts, then badges. It needs
 * only the fields of `ShownFan`, so any record that has them will fit.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { fanName } from "./fan-name";
import { AudienceInsightBadges, PlatformBadge } from "../accounts/SocialBadges";

interface ShownFan {
  platform: string;
  username: string;
  name: string;
  profilePictureUrl: string;
  /**
   * Null means that the count isn't known; 0 is a real count and is shown.
   */
  followerCount: number | null;
  isVerified: boolean;
  /**
   * Null here and in the next field means not known, which differs from false.
   */
  followsAccount: boolean | null;
  accountFollowsUser: boolean | null;
  isTicketBuyer: boolean;
}

/** A fan in a list. Its words stand in the `socialFans` catalogue. */
export function FanCell({ fan }: { fan: ShownFan }) {
  const { t } = useTranslation("socialFans");
  const { t: social } = useTranslation("social", { keyPrefix: "audienceIdentity" });
  const format = useFormat();
  const name = fanName(fan, t("unknownFan"));
  const facts = [
    fan.name && fan.username && `@${fan.username}`,
    fan.followerCount !== null && social("followers", { formatted: format.number(fan.followerCount) }),
  ];
  return (
    <div className="tw:flex tw:min-w-0 tw:items-start tw:gap-3">
      <InlineAvatar name={name} imageUrl={fan.profilePictureUrl} size={36} ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <span className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-2">
          <span className="tw:truncate tw:font-medium">{name}</span>
          <PlatformBadge platform={fan.platform} />
        </span>
        <span className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</span>
        <AudienceInsightBadges {...fan} />
      </div>
    </div>
  );
}
