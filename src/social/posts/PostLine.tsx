/*
 * Shows in one line the account and the post that something belongs to, and links to the post
 * where it has a usable address. Both parts are optional: without a post the account's name stands
 * in its place, and without either nothing is drawn.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { labelled } from "@/kit/values/labelled";
import { toWebAddress } from "@/kit/values/web-address";
import type { SocialAccount } from "../accounts/social-accounts";
import { SocialAccountAvatar } from "../accounts/SocialAccountAvatar";

interface PostLineProps {
  /** Shown where the brand has several. */
  account?: SocialAccount;
  /**
   * Null where there is no post to name; the line then rests on the account alone.
   */
  post: { captionExcerpt: string; thumbnailUrl: string; permalink: string } | null;
  /** Stands for a post without words. */
  fallback: string;
}

/**
 * Shared by the paragraph and the link, so picture and words sit alike with and without a link.
 */
const LINE = "tw:flex tw:min-w-0 tw:items-center tw:gap-1.5";

/** Where a fan did something: on which account, and under which post. */
export function PostLine({ account, post, fallback }: PostLineProps) {
  const { t } = useTranslation("socialActivity");
  if (!post && !account) return null;
  const address = toWebAddress(post?.permalink);
  const picture = toWebAddress(post?.thumbnailUrl);
  // A post with an empty caption gets `fallback`. Without a post it is "@" and the username, and
  // an account that has none leaves just its avatar.
  const content = post ? (
    <>
      {picture && <img src={picture} alt="" loading="lazy" className="tw:size-5 tw:rounded-tag tw:object-cover" />}
      <span className="tw:truncate">{post.captionExcerpt || fallback}</span>
    </>
  ) : (
    account?.username && <span className="tw:truncate">@{account.username}</span>
  );
  // The avatar stays outside the link, so only the post's own picture and words lead to it.
  return (
    <p className={cn("tw:text-sm tw:text-ink-soft", LINE)}>
      {account && <SocialAccountAvatar account={account} size={20} />}
      {address ? (
        <a
          href={address}
          target="_blank"
          rel="noreferrer"
          aria-label={labelled(t("viewPost"), post?.captionExcerpt)}
          className={cn("tw:text-inherit", LINE)}
        >
          {content}
        </a>
      ) : (
        content
      )}
    </p>
  );
}
