// The parts of one application, as its reviewer reads them.
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem, type TimelineTone } from "@/kit/display/Timeline";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Card } from "@/kit/layout/Card";
import { callTo } from "@/kit/phone/call-to";
import { mailTo } from "@/kit/values/email-address";
import { sentences } from "@/kit/values/sentences";
import { promoterApplicationAnchors as anchors } from "@/kit/walkthrough/definitions/promoters";
import { historyEntryKind, locationOf, type HistoryEntry, type PromoterApplicationDetail } from "./application";
import { Bullets, ScreeningBadge, SocialLinks, UpdatedBadge } from "./application-marks";

type OfApplication = { application: PromoterApplicationDetail };

/**
 * Sets the namespace for the whole file, so keys such as "review.phone" need no prefix.
 */
const useTexts = () => useTranslation("promoterApplications").t;

/**
 * Partial, because a status such as "applied" has no tone of its own; its history entry is then
 * given undefined.
 */
const STATUS_DOTS: Partial<Record<string, TimelineTone>> = {
  needs_info: "warning",
  approved: "success",
  declined: "danger",
};

const COLUMN = "tw:flex tw:flex-col tw:gap-3";
/**
 * Keeps the line breaks people typed, which HTML would otherwise fold into spaces.
 */
const AS_WRITTEN = "tw:whitespace-pre-line";

/**
 * The head of an application: its status and marks, who decided and when, then contact details and
 * figures. A status or role without a translation is shown by its raw value. Empty answers are
 * passed on as null, not as empty text.
 */
export function ApplicationSummary({ application }: OfApplication) {
  const t = useTexts();
  const format = useFormat();
  const { status, applicant, answers, decidedAt, decidedBy, currentTeamRole: role } = application;
  // Both conditions are needed. An application that is back at "applied" shows no decision line
  // even if it still has a `decidedAt`, and the line's texts are looked up by status for these two
  // outcomes.
  const isDecided = (status === "approved" || status === "declined") && !!decidedAt;
  // Without a text to show there is no link, so a missing phone number doesn't leave an empty
  // anchor. The `href` is worked out before this check, so `mailTo` and `callTo` are called with
  // empty values as well.
  const link = (href: string, shown: string) =>
    shown ? (
      <a href={href} className="tw:link">
        {shown}
      </a>
    ) : null;
  // The decision line has two wordings: "decidedLine" where `decidedBy` is known and "decidedOn"
  // where it is not, so no gap is left for a name.
  return (
    <section className={COLUMN}>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge size="small" status={status} text={t(`status.${status}`, { defaultValue: status })} />
        {application.updatedAfterRequest && <UpdatedBadge />}
        {application.removedFromTeam && <Badge size="small" variant="tertiary" text={t("review.removedFromTeam")} />}
        {application.eventName && <Badge size="small" variant="silver" wrapText text={application.eventName} />}
      </div>
      {isDecided && (
        <p className="tw:text-ink-soft">
          {t(`review.${decidedBy ? "decidedLine" : "decidedOn"}.${status}`, {
            name: decidedBy,
            date: format.day(decidedAt),
          })}
        </p>
      )}
      <DefinitionList className="tw:grid-cols-2">
        <DefinitionItem label={t("review.email")} className="tw:max-sm:col-span-full">
          {link(mailTo(applicant.email), applicant.email)}
        </DefinitionItem>
        <DefinitionItem label={t("review.phone")}>{link(callTo(answers.phone), answers.phone)}</DefinitionItem>
        <DefinitionItem label={t("table.location")}>{locationOf(application) || null}</DefinitionItem>
        <DefinitionItem label={t("review.company")}>{answers.company || null}</DefinitionItem>
        <DefinitionItem label={t("table.audience")}>{format.number(application.audienceSize)}</DefinitionItem>
        <DefinitionItem label={t("table.expectedSales")}>{format.number(application.expectedSales)}</DefinitionItem>
        <DefinitionItem label={t("table.applied")}>{format.day(application.appliedAt)}</DefinitionItem>
        {role && (
          <DefinitionItem label={t("review.currentRole")}>{t(`roles.${role}`, { defaultValue: role })}</DefinitionItem>
        )}
      </DefinitionList>
    </section>
  );
}

/**
 * What the reviewer asked the applicant for. It is shown while the answer is awaited and again
 * once the application was updated after the request, with a different heading for each.
 */
export function InfoRequestBlock({ application }: OfApplication) {
  const t = useTexts();
  const format = useFormat();
  const { infoRequest: request, updatedAfterRequest } = application;
  const isWaiting = application.status === "needs_info";
  // A request may outlive its purpose: one that is neither waiting nor followed by an update is
  // hidden, although the application still holds it.
  if (!request || !(isWaiting || updatedAfterRequest)) return null;
  const name = request.requestedBy?.name;
  // The fallback must be empty, because the next line tests `date` for being there; a placeholder
  // such as a dash would count as a date.
  const date = format.day(request.requestedAt, { fallback: "" });
  // Picks the wording by what is known: name and date give "askedBy", a name alone "askedByName",
  // a date alone "askedOn". With neither, the result is an empty string and the card gets no
  // subtitle text.
  const asked = name ? (date ? "askedBy" : "askedByName") : date && "askedOn";
  // Translated by key where a translation exists, otherwise shown by the label the request came
  // with: a question { key: "q1", label: "Age" } without a translation reads "Age".
  const questions = request.questions.map(({ key, label }) => t(`questions.${key}`, { defaultValue: label }));
  // The date of the answer appears only when the status has moved on, and the reminder that a
  // decision is still possible only while waiting.
  return (
    <Card
      title={t(isWaiting ? "request.heading" : "request.answeredHeading")}
      subtitle={asked && t(`request.${asked}`, { name, date })}
      contentClassName={COLUMN}
    >
      {!isWaiting && request.answeredAt && <p>{t("request.answeredOn", { date: format.day(request.answeredAt) })}</p>}
      <DefinitionList className="tw:grid-cols-1">
        <DefinitionItem label={t("request.note")} className={AS_WRITTEN}>
          {request.message}
        </DefinitionItem>
        {questions.length > 0 && (
          <DefinitionItem label={t("request.questions")}>
            <Bullets items={questions} />
          </DefinitionItem>
        )}
      </DefinitionList>
      {isWaiting && <p className="tw:text-sm tw:text-ink-soft">{t("request.stillDecide")}</p>}
    </Card>
  );
}

/**
 * The caller owns the request for a new screening; this block just starts it and shows that it is
 * running.
 */
type ScreeningProps = OfApplication & { askOrinAgain: () => void; isAskingOrin: boolean };

/**
 * Orin's view of the application, in one of three states. "ready" shows the summary and reasons,
 * "failed" offers another try, and every other status reads as still in progress, including one
 * this code doesn't know. An application without a screening gets no card.
 */
export function OrinScreeningBlock({
  application: { screening, eventId },
  askOrinAgain,
  isAskingOrin,
}: ScreeningProps) {
  const t = useTexts();
  if (!screening) return null;
  const { status, summary, reasons } = screening;
  // Asking again needs an event, so the button is disabled without an `eventId`. The closing line
  // says in each state that the reviewer decides, and adds what the screening is based on only
  // when there is one to read.
  return (
    <Card
      icon={<AssistantMark size={20} />}
      title={t("orin.heading")}
      rightAction={<ScreeningBadge screening={screening} />}
      contentClassName={COLUMN}
      data-walkthrough={anchors.orin}
    >
      {status === "ready" && summary && <p>{summary}</p>}
      {status === "ready" && reasons.length > 0 && <Bullets items={reasons} />}
      {status !== "ready" && <p>{t(status === "failed" ? "orin.failedBody" : "orin.readingBody")}</p>}
      {status === "failed" && (
        <Button
          variant="tertiary"
          size="sm"
          fitContent
          isLoading={isAskingOrin}
          disabled={!eventId}
          onClick={askOrinAgain}
          data-confirms
        >
          {t("orin.askAgain")}
        </Button>
      )}
      <p className="tw:text-sm tw:text-ink-soft">
        {sentences(status === "ready" && t("orin.basedOnAnswers"), t("orin.youDecide"))}
      </p>
    </Card>
  );
}

/**
 * The applicant's own words: social profiles, the two fixed questions, then the custom ones in the
 * order they came.
 */
export function ApplicationAnswers({ application: { socialProfiles, answers, customAnswers } }: OfApplication) {
  const t = useTexts();
  // The line-break class sits on the list because `white-space` is inherited, so each answer below
  // gets it. Custom answers are keyed by position, as two questions may have the same label. A
  // yes-or-no answer has to be turned into text, since React renders nothing for true or false.
  return (
    <Card title={t("review.answers")}>
      <DefinitionList className={`tw:grid-cols-1 ${AS_WRITTEN}`}>
        <DefinitionItem label={t("review.social")}>
          <SocialLinks links={socialProfiles} layout="list" />
        </DefinitionItem>
        <DefinitionItem label={t("review.promotionPlan")}>{answers.promotionPlan || null}</DefinitionItem>
        <DefinitionItem label={t("review.experience")}>{answers.experience || null}</DefinitionItem>
        {customAnswers.map(({ label, answer }, place) => (
          <DefinitionItem key={place} label={label}>
            {typeof answer === "boolean" ? t(answer ? "review.yes" : "review.no") : answer}
          </DefinitionItem>
        ))}
      </DefinitionList>
    </Card>
  );
}

/**
 * The entries are shown in the order given; nothing is sorted here. An empty history leaves out
 * the whole card, heading included.
 */
export function ApplicationHistory({ history }: { history: HistoryEntry[] }) {
  const t = useTexts();
  const format = useFormat();
  if (!history.length) return null;
  // The dot's colour follows the status an entry led to, while its title follows
  // `historyEntryKind`, which also weighs the actor and the earlier status. An applicant going
  // from "needs_info" to "applied" is titled by "history.info_answered". Where the actor has no
  // name, the translated kind of actor takes its place.
  return (
    <Card title={t("history.heading")} data-walkthrough={anchors.history}>
      <Timeline ariaLabel={t("history.heading")}>
        {history.map((entry, place) => (
          <TimelineItem
            key={place}
            tone={STATUS_DOTS[entry.toStatus]}
            title={t(`history.${historyEntryKind(entry)}`, {
              name: entry.actorName || t(`history.actor.${entry.actorKind}`),
            })}
            timestamp={format.moment(entry.createdAt)}
          >
            {entry.message && <div className={AS_WRITTEN}>{t("history.message", { message: entry.message })}</div>}
            {entry.teamNote && <div className={AS_WRITTEN}>{t("history.teamNote", { note: entry.teamNote })}</div>}
          </TimelineItem>
        ))}
      </Timeline>
    </Card>
  );
}
