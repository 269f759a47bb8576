/*
 * Shows what a trader has declared as sold and lets them declare it, or declare it again. The
 * declaration decides nearly everything: whether the card is folded, which status and question are
 * read, and what the form starts with. Sending hands the figures and the report files to the
 * action separately. Once the declaration is accepted the form and hints go, and the sum with its
 * reports remains.
 */
import { useState } from "react";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { TextAreaField } from "@/kit/form/fields";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { TakingsFields } from "@/site/TakingsFields";
import { useTraderLabels } from "@/site/useTraderLabels";
import { FilesField } from "./FilesField";
import { currencyOf, type TraderCardProps, type TraderPage } from "./trader-link";
import { useTraderPortalActions } from "./useTraderPortalActions";

/**
 * Null where nothing is declared yet; the card is drawn then too, as the first declaration is made
 * in it.
 */
type Declared = NonNullable<TraderPage["takings"]>["declared"];

/** What they have sold, with the reports that show it. */
export function TraderTakingsCard({ token, page, declared }: TraderCardProps & { declared: Declared }) {
  const { t, format } = useTraderLabels();
  const { declareTakings } = useTraderPortalActions(token);
  const { readOnly } = page;
  // May come out blank when the page names no currency anywhere; the amounts are then shown
  // without one.
  const currency = currencyOf(page);
  // Worked out once when the card appears, so it doesn't fold or open by itself as time passes.
  // Both sides are compared as text, the left in UTC: "2090-02-28T10:00" sorts before
  // "2090-03-01", but "2090-03-01T00:00" doesn't, so the card starts open from the event's day on.
  // Once something is declared this no longer counts, and a queried declaration alone opens the
  // card.
  const [isBefore] = useState(() => new Date().toISOString() < page.event.date);
  // Hides the hint, the event team's question and the form together, since an accepted declaration
  // isn't replaced from here.
  const isAccepted = declared?.status === "accepted";
  return (
    <CollapsibleCard
      closed={declared ? declared.status !== "queried" : isBefore}
      title={t("portal.takings.title")}
      status={declared && t([`portal.takings.status.${declared.status}`, "portal.takings.status.submitted"])}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {!isAccepted && <p className="tw:text-ink-soft">{t("portal.takings.hint")}</p>}
      {declared?.queryNote && !isAccepted && (
        <Callout>{t("portal.takings.asked", { note: declared.queryNote })}</Callout>
      )}
      {declared && (
        <DefinitionList>
          <DefinitionItem label={t("takings.fields.gross")}>
            {format.money(declared.grossCents, currency)}
          </DefinitionItem>
          <DefinitionItem label={t("portal.takings.reports")}>
            {declared.reports.map(({ filename }) => filename).join(comma()) || undefined}
          </DefinitionItem>
        </DefinitionList>
      )}
      {!isAccepted && !readOnly && (
        <Form
          draftName="takings"
          clearsOnSubmit
          // What is sent replaces what was sent before, so a second day is added to the first.
          initialValues={{
            grossCents: declared?.grossCents ?? null,
            cardCents: declared?.cardCents ?? null,
            cashCents: declared?.cashCents ?? null,
            note: declared?.note ?? "",
            reports: [] as File[],
          }}
          onSubmit={({ reports, grossCents, ...rest }) =>
            declareTakings({ declaration: { ...rest, grossCents: grossCents! }, reports })
          }
        >
          <TakingsFields currency={currency} />
          <FilesField name="reports" label={t("portal.takings.reports")} addLabel={t("portal.takings.addReport")} />
          <TextAreaField name="note" label={t("takings.fields.note")} rows={2} maxLength={1000} />
          <SubmitButton>{t(declared ? "portal.takings.sendAgain" : "portal.takings.send")}</SubmitButton>
        </Form>
      )}
    </CollapsibleCard>
  );
}
