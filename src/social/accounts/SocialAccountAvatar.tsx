import { useTranslation } from "react-i18next";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { socialAccountOptionLabel, type NamedAccount } from "./social-accounts";

interface SocialAccountAvatarProps {
  account: NamedAccount & { profilePictureUrl?: string | null };
  size?: number;
}

/** One of the brand's accounts, where there is no room for its name. */
export function SocialAccountAvatar({ account, size = 32 }: SocialAccountAvatarProps) {
  const { t } = useTranslation("social");
  const label = socialAccountOptionLabel(account, t);
  const name = account.displayName || account.username || label;
  return (
    <span title={label} className="tw:inline-flex tw:shrink-0">
      <InlineAvatar
        // Accounts of one name get their own initials and colours on each network.
        name={account.platform === "facebook" ? `${name} Facebook` : name}
        imageUrl={account.profilePictureUrl}
        size={size}
        ariaHidden
      />
      <span className="tw:sr-only">{label}</span>
    </span>
  );
}
