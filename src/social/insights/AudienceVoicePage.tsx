/*
 * Shows what fans say in an account's comments as a snapshot of summary, topics, questions and
 * conversations. The page takes account and period from the frame, and the address may name one
 * earlier snapshot; without it the latest is asked for. One hook supplies the snapshot and the
 * ways to ask again, which are split between a notice on the reading's progress and the snapshot
 * itself. The two can stand together, so an older reading stays visible while a newer one is made.
 */
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { FocusedItemUnavailable, readPositiveIdParam } from "../frame/focused-item";
import { SentimentBadge } from "../accounts/SocialBadges";
import { SocialLayout } from "../frame/SocialLayout";
import { useAudienceVoice, type AudienceVoiceSnapshot } from "./audience-voice";
import { InsightsFrame } from "./InsightsFrame";
import { VoiceConversations } from "./VoiceConversations";

export function AudienceVoicePage() {
  const { t } = useTranslation("socialAudienceVoice");
  const brandId = useOpenBrand().id;
  return (
    <SocialLayout section="voice" subtitle={t("subtitle")}>
      <InsightsFrame brandId={brandId} noAccounts={{ title: t("noAccounts.title"), description: t("noAccounts.body") }}>
        {({ id }, days) => <AudienceVoice brandId={brandId} accountId={id} days={days} />}
      </InsightsFrame>
    </SocialLayout>
  );
}

interface AudienceVoiceProps {
  brandId: string;
  accountId: number;
  days: number;
}

function AudienceVoice({ brandId, accountId, days }: AudienceVoiceProps) {
  const { t } = useTranslation("socialAudienceVoice");
  const format = useFormat();
  const [address, setAddress] = useSearchParams();
  // Without a usable id this is falsy, which the code below takes as a wish for the latest
  // snapshot.
  const snapshotId = readPositiveIdParam(address, "snapshot_id");
  const voice = useAudienceVoice(brandId, accountId, days, snapshotId);

  // Works on a copy and removes just the one parameter, because setAddress replaces the whole
  // search and would otherwise lose the others, such as the account.
  function showLatest() {
    const next = new URLSearchParams(address);
    next.delete("snapshot_id");
    setAddress(next);
  }

  // A 404 is told apart only where a snapshot was named and nothing is loaded. Other failures go
  // on to LoadState, and data already at hand is kept on screen.
  if (snapshotId && !voice.data && failureStatus(voice.error) === 404)
    return <FocusedItemUnavailable onBack={showLatest} />;
  // A first reading has no generatedAt yet, so Progress stands alone. A failed snapshot is held
  // back even if it has that time. For an earlier snapshot onReadAgain is left out, since a new
  // reading would not change the one being looked at.
  return (
    <LoadState of={voice} failedTitle={t("loadFailed")}>
      {(snapshot) => (
        <>
          {snapshotId && (
            <Callout>
              {t("earlier.note", { time: format.moment(snapshot.generatedAt) })}
              <Button variant="tertiary" size="sm" onClick={showLatest}>
                {t("earlier.showLatest")}
              </Button>
            </Callout>
          )}
          <Progress snapshot={snapshot} {...voice} />
          {snapshot.generatedAt && snapshot.status !== "failed" && (
            <Snapshot snapshot={snapshot} onReadAgain={snapshotId ? undefined : voice.retry} />
          )}
        </>
      )}
    </LoadState>
  );
}

/**
 * Picked from the hook's own result, so that the types follow it when it changes.
 */
type ProgressProps = { snapshot: AudienceVoiceSnapshot } & Pick<
  ReturnType<typeof useAudienceVoice>,
  "pollingTimedOut" | "retry" | "checkAgain"
>;

/** Tells that the comments are still being read, or that this came to nothing. */
function Progress({ snapshot, pollingTimedOut, retry, checkAgain }: ProgressProps) {
  const { t } = useTranslation("socialAudienceVoice", { keyPrefix: "progress" });
  const { status, isRefreshing, generatedAt } = snapshot;
  // Made once because both the timed-out and the failed notice offer it.
  const again = (
    <Button variant="tertiary" size="sm" data-confirms onClick={retry}>
      {t("retry")}
    </Button>
  );
  // Comes first: once polling has stopped, the snapshot at hand may still say that it is
  // refreshing, and the notices below would promise an update nobody is waiting for.
  if (pollingTimedOut)
    return (
      <Callout iconName="warning" role="alert">
        {t("timedOut")}
        <span className="tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" size="sm" onClick={checkAgain}>
            {t("checkAgain")}
          </Button>
          {again}
        </span>
      </Callout>
    );
  // A failed status with a refresh under way is passed over here, as the new attempt may yet
  // succeed; it ends in one of the two notices at the bottom.
  if (status === "failed" && !isRefreshing)
    return (
      <Callout iconName="warning" role="alert">
        {t("failed")}
        {again}
      </Callout>
    );
  // Nothing to tell once the reading is ready and no other runs. A status that is neither ready
  // nor failed counts as still being read, even without isRefreshing.
  if (!isRefreshing && status === "ready") return null;
  // With an earlier reading a short note is enough; without one, placeholder rows fill the space
  // where the snapshot will be.
  return generatedAt ? (
    <Callout>{t("updating")}</Callout>
  ) : (
    <Card>
      <LoadingPanel rows={4} title={t("reading")} />
    </Card>
  );
}

interface SnapshotProps {
  snapshot: AudienceVoiceSnapshot;
  /** Where what is shown is the latest. */
  onReadAgain?: () => void;
}

function Snapshot({ snapshot, onReadAgain }: SnapshotProps) {
  const { t } = useTranslation("socialAudienceVoice");
  const format = useFormat();
  const { snapshotId, summary, generatedAt, sampledComments, topics, faqs, conversations, isRefreshing } = snapshot;
  // Pins the link to this snapshot, so that the receiver sees the same figures and not whatever is
  // latest by then. The address is read at the click and its other parameters are kept: with
  // account 5 and snapshot 12, "?x=1" becomes "?x=1&account_id=5&snapshot_id=12".
  const copyLink = () => {
    const query = new URLSearchParams(location.search);
    query.set("account_id", String(snapshot.accountId));
    query.set("snapshot_id", String(snapshotId));
    void copyAndTell(shareableAddressOf(`${location.pathname}?${query}`), t("linkCopied"));
  };
  const readAgain = onReadAgain && (
    <Button variant="tertiary" size="sm" data-confirms disabled={isRefreshing} onClick={onReadAgain}>
      {t("readAgain")}
    </Button>
  );
  // No comments sampled means there is nothing to sum up, yet a new reading can still be asked for
  // where readAgain exists.
  if (!sampledComments)
    return (
      <EmptyState iconName="chat-bubble" title={t("empty.title")} description={t("empty.body")} actions={readAgain} />
    );
  return (
    <>
      <Card
        title={t("summary")}
        subtitle={t("basis", {
          count: sampledComments,
          formatted: format.number(sampledComments),
          time: format.relative(generatedAt),
        })}
        rightAction={
          <>
            {snapshotId && (
              <Button variant="transparent" size="sm" onClick={copyLink}>
                {t("copyLink")}
              </Button>
            )}
            {readAgain}
          </>
        }
      >
        {summary && <p className="tw:max-w-[80ch] tw:whitespace-pre-line">{summary}</p>}
      </Card>
      <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:md:gap-5 tw:lg:grid-cols-2">
        <Card title={t("topics.title")}>
          <CountedList
            empty={t("topics.empty")}
            rows={topics.map(({ topic, count, sentiment, example }) => ({
              name: topic,
              count,
              sentiment,
              note: example && t("topics.example", { text: example }),
            }))}
          />
        </Card>
        <Card title={t("questions.title")}>
          <CountedList
            empty={t("questions.empty")}
            rows={faqs.map(({ question, count }) => ({ name: question, count }))}
          />
        </Card>
      </div>
      {conversations.length > 0 && <VoiceConversations conversations={conversations} />}
    </>
  );
}

interface CountedListProps {
  /**
   * The name is also the row's React key, so it has to be unique within a list. Questions come
   * without sentiment and note, hence both are optional.
   */
  rows: { name: string; count: number; sentiment?: string | null; note?: string | null }[];
  empty: string;
}

/** What fans write about, with how many of them do. */
function CountedList({ rows, empty }: CountedListProps) {
  const { t } = useTranslation("socialAudienceVoice");
  // The raw count goes to the translation to choose singular or plural, and the formatted one is
  // what gets printed.
  const format = useFormat();
  if (!rows.length) return <p className="tw:text-ink-soft">{empty}</p>;
  return (
    <RecordList>
      {rows.map(({ name, count, sentiment, note }) => (
        <RecordRow key={name} title={name} notes={note}>
          <SentimentBadge sentiment={sentiment} />
          {t("comments", { count, formatted: format.number(count) })}
        </RecordRow>
      ))}
    </RecordList>
  );
}
