/*
 * Shows one application in a drawer and lets a manager move, decline or accept it. The record
 * comes from a polled query, and the footer, the body and both dialogs read that same result. The
 * footer buttons change nothing by themselves: they set local state, which opens a dialog, and the
 * dialog's confirmation runs the action. The body puts the facts, made items, reviews and history
 * together from the loaded record. Its button for finishing missing items leads back to the same
 * accept dialog as the footer.
 */
import { useState } from "react";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { callTo } from "@/kit/phone/call-to";
import { LoadState } from "@/kit/status/LoadState";
import { mailTo } from "@/kit/values/email-address";
import { comma, sentences } from "@/kit/values/sentences";
import { readWebAddress, toSafeAddress } from "@/kit/values/web-address";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { AcceptApplicationDialog } from "./AcceptApplicationDialog";
import { ApplicationHistory, MadeItemsCard, OrinReviewCard, ReviewsCard } from "./ApplicationCards";
import { applicationQuery, applications, hasMade, isUndecided, titleOf, type CfpApplication } from "./applications";
import { useApplicationActions } from "./useApplicationActions";

/**
 * Takes the id rather than the record, since the drawer loads the application itself. `canManage`
 * gates the whole footer, and in the body the asking, scoring and finishing.
 */
interface ApplicationDrawerProps {
  eventId: string;
  applicationId: string;
  canManage: boolean;
  onClose: () => void;
}

/** Everything that is known of one application, and the decision about it. */
export function ApplicationDrawer({ eventId, applicationId, canManage, onClose }: ApplicationDrawerProps) {
  const { t } = useSectionLabels("eventApplications");
  // A pending Orin reading marks the query as busy, since a result is still to come that nobody
  // here will trigger. A missing `orin` doesn't count as busy.
  const application = usePolledQuery(applicationQuery(eventId, applicationId), {
    isBusy: ({ orin }) => orin?.status === "pending",
  });
  // Undefined until the first load, so the footer and the dialogs each check it. The body doesn't
  // need to, because `LoadState` hands it a loaded record.
  const { data } = application;
  const { move, accept } = useApplicationActions(eventId, applicationId);
  // Holds the status to move to and also says whether the reason dialog is open; undefined closes
  // it. The dialog is given `data.status` as `restsOn`, because polling can change the status
  // while someone is still typing. The reason is optional, and an empty one is sent as null.
  const [target, setTarget] = useState<string>();
  // Set from two places: the accept button in the footer and the finish button in the made items
  // card.
  const [isAccepting, setAccepting] = useState(false);
  // Can be empty as well as undefined. The drawer's title tells the two apart: no data reads as
  // loading, an empty name as untitled.
  const name = data && titleOf(data);
  // Declining runs through the same dialog and the same `move` as other changes of status. This
  // flag only swaps the texts, adds the line about telling the applicant and sets the danger tone.
  const isDecline = target === "rejected";
  // Builds a footer button that only picks the target. "rejected" gets the decline wording; any
  // other status is named through its `status.` text, so a new target needs one.
  const moveTo = (status: string) => (
    <Button variant="tertiary" onClick={() => setTarget(status)}>
      {status === "rejected" ? t("actions.decline") : t("actions.moveTo", { status: t(`status.${status}`) })}
    </Button>
  );

  // An application in review has no button back to review, and decline and accept are offered only
  // while it is undecided. The body is keyed by the application's id, so opening another one
  // mounts it afresh instead of carrying over what its forms and cards hold.
  return (
    <Drawer
      open
      isBodyTabStop
      title={data ? name || t("list.untitled") : t("states.loading")}
      closeLabel={t("actions.close")}
      panelClassName="tw:w-[600px]"
      onClose={onClose}
      footer={
        data &&
        canManage && (
          <>
            {data.status !== "in_review" && moveTo("in_review")}
            {isUndecided(data) && (
              <>
                {moveTo("rejected")}
                <Button onClick={() => setAccepting(true)}>{t("actions.accept")}</Button>
              </>
            )}
          </>
        )
      }
    >
      <LoadState of={application}>
        {(loaded) => (
          <ApplicationBody
            key={applicationId}
            eventId={eventId}
            application={loaded}
            canManage={canManage}
            onFinish={() => setAccepting(true)}
          />
        )}
      </LoadState>
      {data && target && (
        <ReasonDialog
          title={
            isDecline ? t("move.declineTitle", { name }) : t("move.title", { name, status: t(`status.${target}`) })
          }
          body={sentences(
            t(isDecline ? "move.declineBody" : "move.body"),
            isDecline && t("move.toTell"),
            hasMade(data) && t("move.staysInEvent"),
          )}
          confirmLabel={t(isDecline ? "actions.decline" : "move.confirm")}
          tone={isDecline ? "danger" : undefined}
          label={t("move.reason")}
          placeholder={t("move.reasonPlaceholder")}
          maxLength={500}
          required={false}
          restsOn={data.status}
          onConfirm={(reason) => move({ application: data, status: target, reason: reason || null })}
          onClose={() => setTarget(undefined)}
        />
      )}
      {data && isAccepting && (
        <AcceptApplicationDialog application={data} onAccept={accept} onClose={() => setAccepting(false)} />
      )}
    </Drawer>
  );
}

/**
 * `application` is always a loaded record here, so the body has no loading state of its own.
 */
interface ApplicationBodyProps {
  eventId: string;
  application: CfpApplication;
  canManage: boolean;
  onFinish: () => void;
}

/**
 * Lays out the loaded record from top to bottom. The made items appear when the application is
 * accepted, but also when it has made something under another status, so those records stay
 * reachable after a later decline. Scoring needs both a manager and an undecided application.
 */
function ApplicationBody({ eventId, application, canManage, onFinish }: ApplicationBodyProps) {
  const { t } = useSectionLabels("eventApplications");
  // A call of the hook apart from the drawer's, taking the two actions the cards need. The pending
  // state of `readAgain` drives the loading button on the Orin card.
  const { score, readAgain } = useApplicationActions(eventId, application.id);
  const { id, kind, status, abstract, version } = application;
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Badge text={t(`kind.${kind}`, { defaultValue: kind })} />
        <StatusBadge
          status={status}
          texts="eventApplications:status"
          exceptions={{ submitted: "orin", rejected: "silver" }}
        />
      </div>
      {abstract && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{abstract}</p>}
      <Facts application={application} />
      {(status === "accepted" || hasMade(application)) && (
        <MadeItemsCard {...{ eventId, application, canManage, onFinish }} />
      )}
      <OrinReviewCard
        application={application}
        canAsk={canManage}
        isAsking={readAgain.isPending}
        onAsk={() => readAgain.start()}
      />
      <ReviewsCard application={application} canScore={canManage && isUndecided(application)} onScore={score} />
      <ApplicationHistory entries={application.history} />
      <RecordPeople hasOwnHistory kind={applications.kind} id={id} label={titleOf(application)} version={version} />
    </div>
  );
}

/** Who applies, and what they say. Addresses are links only where they lead to the web. */
function Facts({ application }: { application: CfpApplication }) {
  // Gathers the optional answers first and renders them after, so most rows vanish when they have
  // no value. The heading prefers the linked person's name, then the name given in the
  // application, then the untitled label.
  const { t, format } = useSectionLabels("eventApplications");
  const { speakerEmail: email, speakerPhone: phone, speakerBio, coSpeakers, level, track, tags } = application;
  // The raw photo address never reaches the image; without a usable result no image is drawn. The
  // image is fetched without a referrer, so its host doesn't learn which page showed it.
  const photo = toSafeAddress(application.speakerPhotoUrl);
  // Drops the link fields that were left empty, so the heading for links shows only when at least
  // one has text.
  const links = Object.entries(application.speakerLinks).filter(([, link]) => link);
  const minutes = application.requestedDurationMinutes;
  // Joins whichever of the two is filled in: "DJ" without a company gives just "DJ", with no stray
  // comma.
  const work = [application.speakerHeadline, application.speakerCompany].filter(Boolean).join(", ");
  // The values may be text, null, an empty string or the number 0, and the last `map` brings them
  // all to text or null. A length of 45 becomes its minutes text, while 0 or null becomes null and
  // its row is skipped. An unknown level shows as it was stored. The labels serve as list keys, so
  // they must differ from each other.
  const facts: [label: string, value: string | null][] = [
    [t("facts.sent"), format.moment(application.createdAt)],
    [t("facts.level"), level && t(`level.${level}`, { defaultValue: level })],
    [t("facts.length"), minutes && t("reviewPage.minutes", { count: minutes })],
    [t("addTalk.fields.track"), [track, ...tags].filter(Boolean).join(comma())],
    [t("drawer.coSpeakers"), format.and(coSpeakers)],
  ].map(([label, value]) => [label as string, value ? String(value) : null]);
  return (
    <>
      <section className="tw:flex tw:gap-4">
        {photo && (
          <img
            src={photo}
            alt={t("eventManagement:cfp.speaker.photoAlt")}
            referrerPolicy="no-referrer"
            className="tw:size-16 tw:shrink-0 tw:rounded-card tw:object-cover"
          />
        )}
        <div className="tw:min-w-0 tw:wrap-anywhere">
          <h3 className="tw:text-base tw:font-semibold">
            {application.person?.name || application.speakerName || t("list.untitled")}
          </h3>
          {work && <p className="tw:text-ink-soft">{work}</p>}
          {email && (
            <a href={mailTo(email)} className="tw:link">
              {email}
            </a>
          )}
          {email && phone && " · "}
          {phone && (
            <a href={callTo(phone)} className="tw:link">
              {phone}
            </a>
          )}
          {speakerBio && <p className="tw:mt-2 tw:whitespace-pre-line">{speakerBio}</p>}
        </div>
      </section>
      <DefinitionList>
        {facts.map(
          ([label, value]) =>
            value && (
              <DefinitionItem key={label} label={label}>
                {value}
              </DefinitionItem>
            ),
        )}
        {application.answers.map(({ question, answer }) => (
          <DefinitionItem key={question} label={question} className="tw:col-span-full tw:[&_dt]:wrap-anywhere">
            <span className="tw:whitespace-pre-line">{answer}</span>
          </DefinitionItem>
        ))}
        {links.length > 0 && (
          <DefinitionItem label={t("drawer.links")} className="tw:col-span-full">
            <ul>
              {links.map(([name, link]) => {
                // A link that can't be read as a web address stays visible as plain text rather
                // than vanishing. For the others the read address is the target, while the text
                // stays as it was entered.
                const address = readWebAddress(link);
                return (
                  <li key={name} className="tw:wrap-anywhere">
                    {address ? (
                      <a href={address} target="_blank" rel="noopener noreferrer" className="tw:link">
                        {link}
                      </a>
                    ) : (
                      link
                    )}
                  </li>
                );
              })}
            </ul>
          </DefinitionItem>
        )}
      </DefinitionList>
    </>
  );
}
