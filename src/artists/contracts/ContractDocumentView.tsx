/*
 * Lays out a contract's structured document: its title, the parties, a line about the event and
 * the numbered clauses, where a clause without a number of its own takes its place in the list,
 * counted from 1.
 */
import type { ContractDocument } from "../contracts";
import { useContractsLabels } from "../useContractsLabels";

/** A contract as both sides read it. */
export function ContractDocumentView({ document }: { document: ContractDocument }) {
  const { t, date } = useContractsLabels();
  const { title, organiserName, counterpartyName, counterpartyCompany: company, eventDate } = document;
  // The company is passed even when empty; the choice of wording below decides whether it is
  // mentioned.
  const parties = { organiser: organiserName, counterparty: counterpartyName, company };
  // Empty parts drop out, so no stray separator is left: a name and a venue without a date read
  // "name · venue". The check on `eventDate` keeps `date` from being called with "".
  const event = [document.eventName, eventDate && date(eventDate), document.venueName].filter(Boolean);
  return (
    <article className="tw:flex tw:flex-col tw:gap-4 tw:wrap-anywhere">
      <header>
        <h3 className="tw:text-lg tw:font-semibold">{title}</h3>
        <p className="tw:mt-1">{t(company ? "document.partiesWithCompany" : "document.parties", parties)}</p>
        <p className="tw:text-ink-soft">{event.join(" · ")}</p>
      </header>
      <ol className="tw:flex tw:flex-col tw:gap-4">
        {document.clauses.map((clause, place) => (
          <li key={clause.key || place}>
            <h4 className="tw:font-semibold">
              {clause.number ?? place + 1}. {clause.title}
            </h4>
            <p className="tw:mt-1 tw:whitespace-pre-line">{clause.body}</p>
          </li>
        ))}
      </ol>
    </article>
  );
}
