/*
 * Loads an application form by the key and invite token in the address and lets somebody fill it
 * in. TokenPage deals with loading, failure and closed forms and hands a loaded form to Apply.
 * Apply shows the form until it reports success, then a thank-you state in its place, with the
 * organiser's header and contact around both.
 */
import { useState } from "react";
import { useParams } from "react-router";
import { PhoneCountryContext } from "@/kit/phone/phone-country";
import { EmptyState } from "@/kit/status/EmptyState";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import { volunteeringApi, type ApplicationForm } from "@/people/volunteering-api";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { VolunteerApplicationForm } from "./VolunteerApplicationForm";

/** People apply to volunteer at an event; whoever was invited back finds most of it filled in. */
export function VolunteerApplyPage() {
  const { t } = useVolunteeringLabels();
  // Either part may be absent from the route, and is then passed on as an empty string rather than
  // undefined.
  const { formKey = "", inviteToken = "" } = useParams();
  return (
    <TokenPage
      link={volunteeringApi.form(formKey, inviteToken)}
      texts={{
        loading: t("apply.loading"),
        failed: [t("apply.loadFailed")],
        notFound: [t("apply.notFound")],
        // The event and the organiser may both be unknown here, so each name falls back to an
        // empty string.
        closed: ({ organiser, event }) => [
          t("apply.closed", { event: event?.name ?? "", organiser: organiser?.name ?? "" }),
        ],
      }}
    >
      {(form) => <Apply {...{ formKey, inviteToken, form }} />}
    </TokenPage>
  );
}

interface ApplyProps {
  formKey: string;
  inviteToken: string;
  form: ApplicationForm;
}

function Apply({ formKey, inviteToken, form }: ApplyProps) {
  const { t, dayLabel } = useVolunteeringLabels();
  // Kept here and not in the form, because the form is unmounted as soon as this turns true.
  // Nothing sets it back, so applying again takes a fresh mount of the page.
  const [isSent, setSent] = useState(false);
  const { organiser, event, closesAt } = form;
  // The closing day shows only while there is still something to send. Its label is made from the
  // first ten characters of closesAt, the date part of an ISO time. The event's country is
  // provided around the form alone, for the phone fields in it.
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("apply.heading", { event: event.name })}
        facts={[!isSent && closesAt ? t("apply.closesOn", { date: dayLabel(closesAt.slice(0, 10)) }) : null]}
      />
      {isSent ? (
        <EmptyState role="status" iconName="tick-circle" titleAs="h2" title={t("apply.sent")} />
      ) : (
        <PhoneCountryContext value={event.country}>
          <VolunteerApplicationForm {...{ formKey, inviteToken, form }} onSent={() => setSent(true)} />
        </PhoneCountryContext>
      )}
      <footer className="tw:mt-auto">
        <OrganiserContact organiser={organiser} />
      </footer>
    </>
  );
}
