// What a campaign is aimed at: a post, comments under it, or friend groups.
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import { toSafeAddress } from "@/kit/values/web-address";
import { accountPostsQuery } from "../posts/account-posts";
import { friendGroupsQuery, useCurrentAnalysis } from "../graph/friend-groups";
import { campaignCommentsQuery, summariseComments } from "./campaign";

/**
 * One quiet line that stands in for a list when there is nothing to choose from yet.
 */
const Note = ({ children }: { children: ReactNode }) => <p className="tw:text-ink-soft">{children}</p>;

/**
 * Gives a new array and leaves the caller's as it was: [4, 7] with 7 becomes [4], and with 9
 * becomes [4, 7, 9]. A newly ticked id goes to the end, so the order is that of ticking, not of
 * the list.
 */
const toggled = (ids: readonly number[], id: number): number[] =>
  ids.includes(id) ? ids.filter((each) => each !== id) : [...ids, id];

interface CampaignPostPickerProps {
  brandId: string;
  /**
   * Null until an account is picked; the picker then asks for one and loads nothing.
   */
  accountId: number | null;
  value: string;
  onChange: (postId: string) => void;
  disabled?: boolean;
  id?: string;
}

/**
 * Offers an account's posts as tiles, of which one can be chosen. The choice is held by the
 * parent: a click only reports the post's id, and the tile whose id equals `value` is drawn as
 * selected.
 */
export function CampaignPostPicker(props: CampaignPostPickerProps) {
  const { brandId, accountId, value, onChange, disabled, id } = props;
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const format = useFormat();
  // Hooks must run on every render, so the query is set up even without an account. The 0 only
  // fills the argument then, and `enabled` keeps that query from being sent.
  const posts = useQuery({ ...accountPostsQuery(brandId, accountId ?? 0), enabled: !!accountId });
  if (!accountId) return <Note>{t("posts.pickAccountFirst")}</Note>;
  // Data is tested before the error, here and in the comment picker, so a failed reload doesn't
  // take away posts that are already on the screen. The retry panel is for a first load that
  // failed.
  if (!posts.data && posts.isError)
    return <RetryPanel title={t("posts.loadFailed")} isRetrying={posts.isFetching} onRetry={posts.refetch} />;
  if (!posts.data) return <Note>{t("posts.loading")}</Note>;
  // Loaded, but the account has no posts. This has to come after the test for missing data, which
  // means that the load hasn't finished.
  if (!posts.data.length) return <Note>{t("posts.empty")}</Note>;
  return (
    <fieldset
      id={id}
      aria-label={t("post")}
      className="tw:grid tw:max-h-80 tw:min-w-0 tw:grid-cols-2 tw:gap-2 tw:overflow-y-auto tw:p-0.5 tw:sm:grid-cols-3"
    >
      {posts.data.map((post) => {
        // Null drops the count from the tile, while 0 is still written out, because the test is
        // against null and not for a truthy number.
        const count = post.commentsCount;
        // Either entry can be missing: false for the count, "" for a day that can't be shown. The
        // filter before the join drops both, so no separator is left hanging beside a single fact.
        const facts = [
          count !== null && t("postOptionComments", { count }),
          format.day(post.postedAt, { fallback: "" }),
        ];
        return (
          <SelectableTile
            key={post.id}
            selected={post.id === value}
            disabled={disabled}
            onClick={() => onChange(post.id)}
            className="tw:flex-col tw:items-stretch tw:gap-1.5 tw:p-2 tw:text-sm"
          >
            <Picture src={toSafeAddress(asset(post.thumbnailUrl || post.mediaUrl))} />
            <span className="tw:line-clamp-2">{post.caption.trim() || t("posts.untitled")}</span>
            <span className="tw:text-xs tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</span>
          </SelectableTile>
        );
      })}
    </fieldset>
  );
}

/**
 * Draws a post's image, or an empty box of the same shape when there is no address or the image
 * fails to load. The equal aspect ratio keeps the tiles aligned either way. The `alt` is empty
 * because the caption stands next to it.
 */
function Picture({ src }: { src: string | null }) {
  const [isBroken, setIsBroken] = useState(false);
  const box = "tw:aspect-video tw:w-full tw:rounded-control";
  if (!src || isBroken) return <span className={`${box} tw:bg-sunken`} />;
  return <img src={src} alt="" loading="lazy" onError={() => setIsBroken(true)} className={`${box} tw:object-cover`} />;
}

interface ChosenLineProps {
  text: string;
  /**
   * Decides whether the button that clears the choice is there at all; the text is shown in both
   * cases.
   */
  isAnyChosen: boolean;
  onClear: () => void;
  children?: ReactNode;
}

/**
 * The line above a list of checkboxes, shared by the comment and the group picker. Its text is a
 * polite live region, so a screen reader hears the new count after a tick. `children` takes extra
 * buttons, which stand before the one that clears.
 */
function ChosenLine({ text, isAnyChosen, onClear, children }: ChosenLineProps) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  return (
    <div className="tw:flex tw:min-h-8 tw:flex-wrap tw:items-center tw:gap-2">
      <span className="tw:grow tw:text-sm tw:text-ink-soft" aria-live="polite">
        {text}
      </span>
      {children}
      {isAnyChosen && (
        <Button variant="ghost" size="sm" onClick={onClear}>
          {t("clearSelection")}
        </Button>
      )}
    </div>
  );
}

/**
 * Shared by both checkbox lists, so that they scroll inside the same height and don't stretch the
 * form.
 */
const LIST =
  "tw:flex tw:max-h-72 tw:flex-col tw:gap-3 tw:overflow-y-auto tw:rounded-control tw:border tw:border-line tw:p-3";

interface CampaignCommentPickerProps {
  brandId: string;
  postId: string;
  /**
   * Chosen ids as numbers. A comment's own id goes through Number() wherever it is compared or
   * added, as `includes` would not match "5" with 5.
   */
  value: readonly number[];
  onChange: (commentIds: number[]) => void;
  id?: string;
}

/**
 * Lets several comments under one post be ticked, and tells how many fans the choice would reach.
 * Selecting all adds the loaded rows to the present choice through a Set: with [3, 5] chosen and 5
 * and 6 loaded, the result is [3, 5, 6]. Rows that haven't been loaded by "show more" are not
 * added.
 */
export function CampaignCommentPicker({ brandId, postId, value, onChange, id }: CampaignCommentPickerProps) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const comments = useShowMore(campaignCommentsQuery(brandId, postId), { prefix: "comments_", pageSize: 25 });
  const { data } = comments;
  if (!data && comments.isError) return <RetryPanel isRetrying={comments.isFetching} onRetry={comments.refetch} />;
  if (!data) return <LoadingPanel rows={3} />;
  if (!data.length) return <Note>{t("noComments")}</Note>;
  // Worked out anew on each render from the loaded rows and the chosen ids. It feeds the totals
  // and the warning about unreachable fans below the list, whereas the line at the top simply
  // counts `value`.
  const summary = summariseComments(data, value);
  return (
    <div id={id} className="tw:flex tw:flex-col tw:gap-2">
      <ChosenLine
        text={t("commentsSelected", { count: value.length })}
        isAnyChosen={value.length > 0}
        onClear={() => onChange([])}
      >
        <Button
          variant="ghost"
          size="sm"
          onClick={() => onChange([...new Set([...value, ...data.map((comment) => Number(comment.id))])])}
        >
          {t("selectAllShown")}
        </Button>
      </ChosenLine>
      <ul className={LIST}>
        {data.map((comment) => (
          <li key={comment.id}>
            <TwCheckbox
              label={labelled(`@${comment.username || "—"}`, comment.text)}
              labelClassName="tw:wrap-anywhere"
              checked={value.includes(Number(comment.id))}
              onChange={() => onChange(toggled(value, Number(comment.id)))}
            />
          </li>
        ))}
      </ul>
      <ShowMoreButton of={comments} />
      {summary.selectedComments > 0 && (
        <p className="tw:text-sm" aria-live="polite">
          {sentences(
            t("selectionComments", { count: summary.selectedComments }),
            t("selectionMessages", { count: summary.reachableFans, fans: summary.uniqueFans }),
          )}
        </p>
      )}
      {summary.unreachableFans > 0 && (
        <Callout iconName="warning">{t("selectionWindowClosed", { count: summary.unreachableFans })}</Callout>
      )}
    </div>
  );
}

interface FriendGroupPickerProps {
  brandId: string;
  accountId: number;
  value: readonly number[];
  onChange: (groupIds: number[]) => void;
  id?: string;
}

/**
 * Looks up the account's current analysis first, since the groups are listed by analysis id. The
 * list is keyed by that id, so another analysis mounts a fresh list instead of carrying over the
 * state of the old one.
 */
export function FriendGroupPicker({ accountId, ...picker }: FriendGroupPickerProps) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const analysis = useCurrentAnalysis(picker.brandId, accountId);
  if (analysis.data) return <GroupList key={analysis.data.id} analysisId={analysis.data.id} {...picker} />;
  // Null is a finished answer, that there is no analysis, while undefined means nothing has
  // arrived yet. Only the second goes on to the retry or loading panel, so the strict comparison
  // matters.
  if (analysis.data === null) return <Note>{t("noAnalysis")}</Note>;
  return analysis.isError ? (
    <RetryPanel isRetrying={analysis.isFetching} onRetry={analysis.refetch} />
  ) : (
    <LoadingPanel rows={3} />
  );
}

/**
 * The account has done its work once the analysis is found, so the list takes the analysis id in
 * its place.
 */
type GroupListProps = Omit<FriendGroupPickerProps, "accountId"> & { analysisId: string };

/**
 * Keeps the line with the count and its clear button in place while the groups load, fail or turn
 * out empty, so an earlier choice can still be cleared; the comment picker returns early in those
 * states. A group without a label is named by its place among the loaded rows, counted from 1: the
 * third row gets number 3.
 */
function GroupList({ brandId, analysisId, value, onChange, id }: GroupListProps) {
  const { t } = useTranslation("socialCampaigns", { keyPrefix: "create" });
  const groups = useShowMore(friendGroupsQuery(brandId, analysisId), { prefix: "groups_", pageSize: 25 });
  const { data } = groups;
  return (
    <div id={id} className="tw:flex tw:flex-col tw:gap-2">
      <ChosenLine
        text={t("groupsSelected", { count: value.length })}
        isAnyChosen={value.length > 0}
        onClear={() => onChange([])}
      />
      {!data && groups.isError && <RetryPanel isRetrying={groups.isFetching} onRetry={groups.refetch} />}
      {!data && !groups.isError && <LoadingPanel rows={3} />}
      {data?.length === 0 && <Note>{t("noGroups")}</Note>}
      {!!data?.length && (
        <ul className={LIST}>
          {data.map((group, place) => (
            <li key={group.id}>
              <TwCheckbox
                label={`${group.label || t("groupFallbackLabel", { number: place + 1 })} · ${t("groupSize", { count: group.size })}`}
                checked={value.includes(group.id)}
                onChange={() => onChange(toggled(value, group.id))}
              />
            </li>
          ))}
        </ul>
      )}
      <ShowMoreButton of={groups} />
    </div>
  );
}
