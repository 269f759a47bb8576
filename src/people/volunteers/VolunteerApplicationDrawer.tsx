/*
 * Loads one application and shows it in a drawer, with the decisions in the footer and the details
 * in the body. The drawer deals with loading, failure and the footer; ApplicationDetail gets an
 * application that is already there and lays it out. Decisions are only reported to the parent
 * through `onDecide`, while shift requests, documents, the link and erasing are left to components
 * of their own. Once the details have been removed, most of the body falls away and only what
 * doesn't describe the person's own entries is left.
 */
import { useQuery } from "@tanstack/react-query";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Part } from "@/kit/layout/Part";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { joined } from "@/kit/table/joined";
import { mailTo } from "@/kit/values/email-address";
import { comma } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { OrinReading } from "./OrinReading";
import { RemoveDetails } from "./RemoveDetails";
import { ShiftRequestItem } from "./ShiftRequestItem";
import type { VolunteerDecision } from "./useVolunteerProgrammeActions";
import { VolunteerDocuments } from "./VolunteerDocuments";
import { VolunteerLink } from "./VolunteerLink";
import { applicationQuery, type Application } from "./volunteering";

interface VolunteerApplicationDrawerProps {
  eventId: string;
  volunteerId: string;
  /**
   * Gets the loaded application along with the decision, so the parent needn't look it up. Nothing
   * is saved in the drawer itself.
   */
  onDecide: (decision: VolunteerDecision, person: Application) => void;
  onClose: () => void;
}

/** Everything that is known of one volunteer, and what can be done about it. */
export function VolunteerApplicationDrawer(props: VolunteerApplicationDrawerProps) {
  const { eventId, volunteerId, onDecide, onClose } = props;
  const { t } = useVolunteeringLabels();
  // The body looks at `data` before the error: loading and failure are shown only while there is
  // no data, so a later refetch that fails leaves the application on screen.
  const { data, isError, refetch } = useQuery(applicationQuery(eventId, volunteerId));
  // Stays undefined until the application has loaded, which keeps the footer away. With one of
  // these three statuses all three decisions are offered, so somebody on the waitlist can still be
  // accepted or declined; with any other status, such as accepted, there are no buttons.
  const isUndecided = data && ["applied", "shortlisted", "waitlisted"].includes(data.status);
  return (
    <Drawer
      open
      isBodyTabStop
      title={data?.fullName ?? t("views.applications")}
      closeLabel={t("actions.close")}
      panelClassName="tw:w-[560px]"
      onClose={onClose}
      footer={
        isUndecided && (
          <>
            {(["decline", "waitlist"] as const).map((decision) => (
              <Button key={decision} variant="tertiary" onClick={() => onDecide(decision, data)}>
                {t(`decide.${decision}`)}
              </Button>
            ))}
            <Button onClick={() => onDecide("accept", data)}>{t("decide.accept")}</Button>
          </>
        )
      }
    >
      {data && <ApplicationDetail eventId={eventId} application={data} />}
      {!data && !isError && <LoadingPanel title={t("detail.loading")} />}
      {!data && isError && (
        <Callout iconName="warning" role="alert">
          {t("errors.loadBody")}
          <Button size="sm" variant="tertiary" onClick={() => void refetch()}>
            {t("actions.retry")}
          </Button>
        </Callout>
      )}
    </Drawer>
  );
}

/**
 * Takes the loaded application as a prop, so nothing in here has to allow for it being undefined.
 * Single fields may still be missing, and the helpers below give those a common text.
 */
function ApplicationDetail({ eventId, application }: { eventId: string; application: Application }) {
  const { t, format, dayLabel } = useVolunteeringLabels();
  const { permissions } = useWorkspace();
  // Decides two things below: whether documents can be opened, and whether the button to remove
  // details appears.
  const isAdmin = permissions.role === "admin";
  const { email, phone, reading, guardian, redacted, consentAt, status } = application;
  // Treats null, undefined and empty text alike. A question whose answer has no entries joins to
  // empty text, so it reads as not given instead of leaving a gap.
  const said = (value: string | null | undefined) => value || t("detail.notGiven");
  // Gives the day alone, for consent and induction. The history calls format.moment without this
  // style.
  const date = (moment: string) => format.moment(moment, { dateStyle: "medium" });
  // Used for the emergency contact and the guardian. Either half may be missing: a name without a
  // number shows just the name, and only when both are missing does the text for "not given"
  // appear.
  const reached = (name: string | null, number: string | null) =>
    joined([name, number && <PhoneLink phone={number} />]) || t("detail.notGiven");

  // `redacted` hides contact details, answers, guardian, consent, link, induction and documents,
  // and the button to remove them again. Status, reading, shift requests and history stay. The
  // history is shown in the reverse of its stored order; toReversed makes a copy, which matters
  // because the array belongs to the query's cached data and sorting it in place would flip it on
  // each render. An entry for removed details has a text of its own, as it isn't one of the
  // statuses.
  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <StatusBadge status={status} texts="eventVolunteering:status" />
      </div>
      {redacted && <Callout>{t("detail.redacted")}</Callout>}
      {reading && (
        <Part title={t("orin.summary")}>
          <div>
            <OrinReading reading={reading} />
          </div>
          {reading.summary && <p>{reading.summary}</p>}
          <p className="tw:text-sm tw:text-ink-soft">{t("orin.suggestsOnly")}</p>
        </Part>
      )}
      {!redacted && (
        <>
          <DefinitionList>
            <DefinitionItem label={t("detail.contact")} className="tw:col-span-2">
              {email && <a href={mailTo(email)}>{email}</a>}
              {email && phone && <br />}
              {phone && <PhoneLink phone={phone} />}
              {!email && !phone && t("detail.notGiven")}
            </DefinitionItem>
            <DefinitionItem label={t("detail.emergency")}>
              {reached(application.emergencyContactName, application.emergencyContactPhone)}
            </DefinitionItem>
            <DefinitionItem label={t("detail.days")}>
              {said(format.and(application.days.map((day) => dayLabel(day))))}
            </DefinitionItem>
            <DefinitionItem label={t("detail.roles")}>{said(format.and(application.wantedRoles))}</DefinitionItem>
            <DefinitionItem label={t("detail.dietary")}>{said(application.dietaryRestrictions)}</DefinitionItem>
            <DefinitionItem label={t("detail.tshirt")}>{said(application.tshirtSize)}</DefinitionItem>
            <DefinitionItem label={t("detail.howHeard")}>{said(application.howHeard)}</DefinitionItem>
          </DefinitionList>
          <Part title={t("detail.experience")}>
            <p className="tw:wrap-anywhere tw:whitespace-pre-line">{said(application.experience)}</p>
          </Part>
          {application.answers.length > 0 && (
            <Part title={t("detail.answers")}>
              <DefinitionList>
                {application.answers.map(({ key, label, answer }) => (
                  <DefinitionItem key={key} label={label}>
                    {said(answer.join(comma()))}
                  </DefinitionItem>
                ))}
              </DefinitionList>
            </Part>
          )}
          {guardian && (
            <Part title={t("detail.guardian")}>
              <p>{reached(guardian.name, guardian.phone)}</p>
              {guardian.consentAt && (
                <p className="tw:text-ink-soft">{t("detail.guardianConsent", { date: date(guardian.consentAt) })}</p>
              )}
            </Part>
          )}
          {consentAt && (
            <p className="tw:text-sm tw:text-ink-soft">
              {[application.ageConfirmed && t("detail.ageConfirmed"), t("detail.consent", { date: date(consentAt) })]
                .filter(Boolean)
                .join(" · ")}
            </p>
          )}
          <VolunteerLink eventId={eventId} application={application} />
          <Part title={t("detail.induction")}>
            <p>
              {application.inductionDoneAt
                ? t("detail.inductionDone", { date: date(application.inductionDoneAt) })
                : t("detail.inductionNotYet")}
            </p>
          </Part>
          <VolunteerDocuments eventId={eventId} documents={application.documents} canOpen={isAdmin} />
        </>
      )}
      {application.requests.length > 0 && (
        <Part title={t("detail.requests")}>
          <ul className="tw:divide-y tw:divide-line">
            {application.requests.map((request) => (
              <ShiftRequestItem key={request.id} {...{ eventId, request }} canManage />
            ))}
          </ul>
        </Part>
      )}
      <Part title={t("detail.history")}>
        <Timeline>
          {application.history.toReversed().map(({ to, at, byKind, byName }, place) => (
            <TimelineItem
              key={place}
              spacing="compact"
              title={to === "details_removed" ? t("detail.removed") : t(`status.${to}`)}
              meta={[t(`detail.historyBy.${byKind}`, ""), byName].filter(Boolean).join(" · ")}
              timestamp={format.moment(at)}
            />
          ))}
        </Timeline>
      </Part>
      {isAdmin && !redacted && <RemoveDetails eventId={eventId} volunteerId={application.id} />}
    </div>
  );
}
