/*
 * Lets the user tick posts of one account, up to a limit. The selection belongs to the caller:
 * `value` comes in, and each tick hands a whole new list to `onChange`. The posts come from
 * `accountPostsQuery`, and chosen ids that it doesn't return are added as rows of their own.
 * Before there are rows, a hint, a loading state, a retry or an empty note stands in their place.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { toSafeAddress } from "@/kit/values/web-address";
import { cutText } from "@/kit/values/cut-text";
import { accountPostsQuery } from "./account-posts";

/**
 * In characters, before the ellipsis is added.
 */
const LONGEST_LABEL = 40;

/** Names a post by the start of its caption. */
export function postLabel(caption: string, untitled: string): string {
  // Trimmed first, so a caption of nothing but spaces counts as empty and gets `untitled`.
  const words = caption.trim();
  // A caption of 40 characters stays whole; one of 41 is cut and ends in "…".
  return words.length > LONGEST_LABEL ? `${cutText(words, LONGEST_LABEL)}…` : words || untitled;
}

interface PostMultiSelectProps {
  brandId: string;
  /**
   * Null until an account has been picked; nothing is requested then.
   */
  accountId: number | null;
  /** The networks' own ids. */
  value: readonly string[];
  /**
   * Gets the full selection, not the change: a new choice goes to the end, and a cleared one is
   * left out while the others keep their order.
   */
  onChange: (externalIds: string[]) => void;
  /**
   * Bounds further choices only; a `value` that is already longer is shown as it is.
   */
  maxSelected: number;
  /** Names a chosen post that isn't among the account's. */
  missingLabel?: string;
  /**
   * Locks all rows, the chosen ones too.
   */
  disabled?: boolean;
  id?: string;
  ariaLabel?: string;
}

/** Chooses among an account's published posts. Its texts stand in the `socialWorkflows` catalogue. */
export function PostMultiSelect(props: PostMultiSelectProps) {
  const { brandId, accountId, value, onChange, maxSelected, disabled, id, ariaLabel } = props;
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "posts" });
  // Taken out after `t` exists, as its default is a translated text.
  const { missingLabel = t("gone") } = props;
  // The 0 merely fills the argument while no account is picked, since the query is switched off
  // then.
  const posts = useQuery({ ...accountPostsQuery(brandId, accountId ?? 0), enabled: !!accountId });
  const note = (words: string) => <p className="tw:text-ink-soft">{words}</p>;
  if (!accountId) return note(t("pickAccountFirst"));
  // Asks for data before errors, so a failed reload leaves the posts on screen that were already
  // loaded.
  if (!posts.data)
    return posts.isError ? (
      <RetryPanel title={t("loadFailed")} isRetrying={posts.isFetching} onRetry={posts.refetch} />
    ) : (
      <>
        {note(t("loading"))}
        <LoadingPanel rows={2} />
      </>
    );
  // One that is gone must still come off.
  const gone = value.filter((externalId) => !posts.data.some((post) => post.externalId === externalId));
  // Rows that are gone come last and use the network's id as their `id`, having no other. Their
  // empty picture addresses lead to the plain box.
  const rows = [
    ...posts.data,
    ...gone.map((externalId) => ({
      id: externalId,
      externalId,
      caption: missingLabel,
      thumbnailUrl: "",
      mediaUrl: "",
    })),
  ];
  // Comes after the missing ones are added: an account without posts still shows its list while
  // something is chosen.
  if (!rows.length) return note(t("empty"));
  return (
    <fieldset id={id} aria-label={ariaLabel} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      <p className="tw:text-sm tw:text-ink-soft" aria-live="polite">
        {t("selectedCount", { count: value.length, max: maxSelected })}
      </p>
      <ul className="tw:grid tw:max-h-96 tw:grid-cols-2 tw:gap-3 tw:overflow-y-auto tw:p-1 tw:sm:grid-cols-3">
        {rows.map(({ id: postId, externalId, caption, thumbnailUrl, mediaUrl }) => {
          const label = postLabel(caption, t("untitled"));
          // The small picture is preferred, and the full medium is used where there is none.
          const picture = toSafeAddress(asset(thumbnailUrl || mediaUrl));
          // Also keeps a row usable at the limit: with 3 of 3 chosen the others lock, but these
          // can still be cleared.
          const isChosen = value.includes(externalId);
          return (
            <li key={postId} className="tw:min-w-0">
              <TwCheckbox
                aria-label={label}
                checked={isChosen}
                disabled={disabled || (!isChosen && value.length >= maxSelected)}
                onChange={() =>
                  onChange(isChosen ? value.filter((each) => each !== externalId) : [...value, externalId])
                }
                className="tw:w-full"
                labelClassName="tw:flex tw:grow tw:flex-col tw:gap-1 tw:text-sm"
                label={
                  <>
                    {picture ? (
                      <img
                        src={picture}
                        alt={label}
                        loading="lazy"
                        className="tw:aspect-square tw:w-full tw:rounded-control tw:object-cover"
                      />
                    ) : (
                      <span className="tw:aspect-square tw:w-full tw:rounded-control tw:bg-sunken" />
                    )}
                    <span className="tw:line-clamp-2">{label}</span>
                  </>
                }
              />
            </li>
          );
        })}
      </ul>
    </fieldset>
  );
}
