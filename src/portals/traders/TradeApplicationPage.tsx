/*
 * Opens the application form that belongs to the code in the address. TokenPage runs the query and
 * shows the loading, failed, not found or closed texts, and only hands a loaded form to Apply.
 * Apply then switches from the form to a confirmation once the application is sent.
 */
import { useState } from "react";
import { useParams } from "react-router";
import { EmptyState } from "@/kit/status/EmptyState";
import { useVendorLabels } from "@/site/useTraderLabels";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";
import { tradeApplicationQuery, type TradeApplicationForm } from "./trade-application";
import { ApplicationForm } from "./ApplicationForm";

/** Businesses apply to trade at an event. */
export function TradeApplicationPage() {
  const { t } = useVendorLabels();
  const { code = "" } = useParams();
  return (
    <TokenPage
      link={tradeApplicationQuery(code)}
      closedIcon="basket"
      texts={{
        loading: t("apply.loading"),
        failed: [t("apply.loadFailed")],
        notFound: [t("apply.notFoundTitle"), t("apply.notFoundBody")],
        // A closed link may come without its organiser or event, as both are optional in its
        // header, so the text gets an empty string instead of undefined.
        closed: ({ organiser, event }) => [
          t("apply.closedTitle"),
          t("apply.closedBody", { event: event?.name ?? "", organiser: organiser?.name ?? "" }),
        ],
      }}
    >
      {(form) => <Apply code={code} form={form} />}
    </TokenPage>
  );
}

function Apply({ code, form }: { code: string; form: TradeApplicationForm }) {
  const { t, day } = useVendorLabels();
  // Doubles as the switch between the two views: undefined shows the intro and the form, an
  // address shows the confirmation that names it. It lives only in memory, so a reload brings the
  // form back.
  const [sentFrom, setSentFrom] = useState<string>();
  const { organiser, event, intro } = form;
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("apply.title", { event: event.name })}
        facts={[day(event.date), event.venueName]}
      >
        {intro && !sentFrom && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{intro}</p>}
      </PublicHeader>
      {sentFrom ? (
        <EmptyState
          role="status"
          iconName="tick-circle"
          titleAs="h2"
          title={t("apply.sentTitle")}
          description={t("apply.sentBody", { email: sentFrom })}
        />
      ) : (
        <ApplicationForm code={code} form={form} onSent={setSentFrom} />
      )}
      <footer className="tw:mt-auto">
        <OrganiserContact organiser={organiser} />
      </footer>
    </>
  );
}
