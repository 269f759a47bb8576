/*
 * Shows conversations as panels that open to a summary, the sentiment split, the comments as
 * nested threads and the people who took part. VoiceConversations draws the headings and hands
 * each conversation whole to Conversation. From there Thread rebuilds the tree out of a flat list
 * of comments by calling itself, and Participant works out from the same comments and the edges
 * whom a person has answered.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { fanName } from "../fans/fan-name";
import { AudienceInsightBadges, SentimentBadge } from "../accounts/SocialBadges";
import type { VoiceComment, VoiceConversation, VoiceProfile } from "./audience-voice";
import { PostLink } from "./MediaCard";
import { SentimentSplit } from "./SentimentSplit";

/** The busiest conversations under an account's posts. */
export function VoiceConversations({ conversations }: { conversations: VoiceConversation[] }) {
  const { t } = useTranslation("socialAudienceVoice", { keyPrefix: "conversations" });
  const format = useFormat();
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <SectionTitle title={t("title")} />
      {conversations.map(({ rootCommentId, topic, caption, dominantSentiment, ...conversation }) => {
        // The numbers go to the translation twice: count picks the plural form, and the formatted
        // text is what can be shown to the reader.
        const { participantCount: people, replyCount: replies } = conversation;
        return (
          <DisclosurePanel
            key={rootCommentId}
            title={
              <span className="tw:flex tw:flex-col tw:gap-1">
                <span className="tw:line-clamp-2 tw:wrap-anywhere">{caption || topic || t("untitled")}</span>
                <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:font-normal tw:text-ink-soft">
                  {topic && <Badge size="small" text={topic} />}
                  <SentimentBadge sentiment={dominantSentiment} />
                  <span>{t("people", { count: people, formatted: format.number(people) })}</span>
                  <span>{t("replies", { count: replies, formatted: format.number(replies) })}</span>
                </span>
              </span>
            }
          >
            <Conversation conversation={{ rootCommentId, topic, caption, dominantSentiment, ...conversation }} />
          </DisclosurePanel>
        );
      })}
    </section>
  );
}

/**
 * Starts the thread with parentId null, which stands for the top level; the levels below are drawn
 * by Thread itself. Participants are given the whole conversation because a profile alone doesn't
 * say whom they answered.
 */
function Conversation({ conversation }: { conversation: VoiceConversation }) {
  const { t } = useTranslation("socialAudienceVoice", { keyPrefix: "conversations" });
  const { summary, permalink, sentimentCounts, participants, comments } = conversation;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {summary && <p>{summary}</p>}
      <SentimentSplit counts={sentimentCounts} />
      <Thread comments={comments} parentId={null} />
      {participants.length > 0 && (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <SectionTitle level={3} title={t("participants")} />
          <ul className="tw:grid tw:grid-cols-1 tw:gap-3 tw:md:grid-cols-2">
            {participants.map((profile) => (
              <Participant key={profile.id} profile={profile} conversation={conversation} />
            ))}
          </ul>
        </div>
      )}
      <PostLink address={permalink}>{t("viewPost")}</PostLink>
    </div>
  );
}

interface ThreadProps {
  /**
   * The whole flat list is handed down unchanged at each level. Passing just the answers would
   * lose the comments further below, and would make parents look as if they were missing.
   */
  comments: VoiceComment[];
  /**
   * Null for the top level. Real ids are positive, so a plain truth test is enough to tell a
   * nested level, which is indented and gets a line at its side.
   */
  parentId: number | null;
}

/** The answers to a comment, each with its own below it. What answers a comment that isn't here starts a thread. */
function Thread({ comments, parentId }: ThreadProps) {
  const { t } = useTranslation("socialAudienceVoice", { keyPrefix: "conversations" });
  const format = useFormat();
  // The ids that are in the list, to tell a parent that can be shown from one that can't.
  const known = new Set(comments.map(({ id }) => id));
  // Gives the parent under which a comment is drawn. Null, a parent that isn't in the list and a
  // comment that names itself all lead to the top level. Take comment 1 without a parent, 2
  // answering 1, 3 answering an absent 99, and 4 answering 4: the top level has 1, 3 and 4, and 2
  // goes below 1. Without these tests 3 and 4 would be found at no level and wouldn't be shown.
  const parentOf = (comment: VoiceComment) =>
    comment.parentId && known.has(comment.parentId) && comment.parentId !== comment.id ? comment.parentId : null;
  // Keeps the order of the list, so answers to the same comment stand as they came.
  const answers = comments.filter((comment) => parentOf(comment) === parentId);
  // Ends the recursion: a comment that nobody has answered draws no empty list below it.
  if (!answers.length) return null;
  return (
    <ol
      className={cn(
        "tw:flex tw:flex-col tw:gap-3",
        parentId && "tw:mt-3 tw:border-l tw:border-line tw:pl-3 tw:sm:pl-5",
      )}
    >
      {answers.map(({ id, authorLabel, isBrand, text, sentiment, commentedAt, profile }) => (
        <li key={id}>
          <div className="tw:flex tw:items-start tw:gap-2.5">
            <InlineAvatar name={authorLabel} imageUrl={profile?.profilePictureUrl} size={28} ariaHidden />
            <div className="tw:min-w-0">
              <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
                <span className="tw:font-medium">{authorLabel}</span>
                {isBrand && <Badge size="small" variant="orin" text={t("yourAnswer")} />}
                <SentimentBadge sentiment={sentiment} />
                <span className="tw:text-sm tw:text-ink-soft">{format.relative(commentedAt, "")}</span>
              </p>
              <p className="tw:whitespace-pre-line tw:wrap-anywhere">{text}</p>
            </div>
          </div>
          <Thread comments={comments} parentId={id} />
        </li>
      ))}
    </ol>
  );
}

interface ParticipantProps {
  profile: VoiceProfile;
  conversation: VoiceConversation;
}

function Participant({ profile, conversation: { comments, edges } }: ParticipantProps) {
  const { t } = useTranslation("socialAudienceVoice", { keyPrefix: "conversations" });
  const { t: social } = useTranslation("social", { keyPrefix: "audienceIdentity" });
  const format = useFormat();
  const name = fanName(profile, t("unknownFan"));
  const { followerCount, ticketOrderCount, profilePictureUrl } = profile;
  // Edges name authors by id, so this finds the label to show. An author with several comments has
  // one entry, with the label of the last.
  const labels = new Map(comments.map(({ authorId, authorLabel }) => [authorId, authorLabel]));
  // A profile's id isn't the author id that the edges use. The first comment that carries this
  // profile links the two. A participant without such a comment has undefined here, which matches
  // no edge that names its author.
  const own = comments.find((comment) => comment.profile?.id === profile.id)?.authorId;
  // The labels of those this person has answered. Edges from others, and edges to an author
  // without a comment here, become an empty array that flatMap drops. If own is "a" and the edges
  // are a to b, a to b, a to c and b to a, the result is the labels of b and c, once each, since a
  // set keeps no duplicates.
  const answered = new Set(edges.flatMap(({ from, to }) => (from === own && labels.get(to)) || []));
  // Followers are tested against null, so a known count of 0 is still told, while no orders and no
  // answers are left out. What doesn't apply is false and is filtered away before joining. With
  // nothing left the text is empty, and the style hides the empty line.
  const facts = [
    followerCount !== null && social("followers", { count: followerCount, formatted: format.number(followerCount) }),
    ticketOrderCount > 0 && t("orders", { count: ticketOrderCount, formatted: format.number(ticketOrderCount) }),
    answered.size > 0 && t("answered", { names: format.and([...answered]) }),
  ];
  return (
    <li className="tw:flex tw:items-start tw:gap-2.5">
      <InlineAvatar name={name} imageUrl={profilePictureUrl} size={32} ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
        <span className="tw:text-sm tw:text-ink-soft tw:empty:hidden">{facts.filter(Boolean).join(" · ")}</span>
        <AudienceInsightBadges
          isVerified={profile.isVerified}
          followsAccount={profile.followsAccount}
          accountFollowsUser={profile.accountFollowsUser}
          isTicketBuyer={profile.isTicketBuyer}
        />
      </div>
    </li>
  );
}
