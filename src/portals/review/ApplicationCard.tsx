/*
 * Shows one application to a reviewer and takes their score for it. ScoreForm collects the score
 * and calls save, which sends it through useLinkWrite against the reviewer's link. Once that is
 * through, the card announces it and tells its parent, which decides where the focus goes. The
 * texts, facts and links are tidied beforehand, so that empty ones leave no trace in the card.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { announce } from "@/kit/status/announce";
import { readWebAddress } from "@/kit/values/web-address";
import { ScoreForm, type OwnScore } from "../ScoreForm";
import { useLinkWrite } from "../page/useLinkWrite";
import { reviewLinkQuery, score, type ReviewedApplication } from "./review-link";

interface ApplicationCardProps {
  token: string;
  application: ReviewedApplication;
  onScored: () => void;
}

export function ApplicationCard({ token, application, onScored }: ApplicationCardProps) {
  const { t } = useTranslation("eventApplications");
  const { kind, title, person, summary, format, level, durationMinutes: minutes, answers, mine } = application;
  // Used for the heading, the article's label and the announcement alike. With an empty title it
  // is the person's name, and with no person either, the "untitled" words.
  const name = title || person?.name || t("list.untitled");
  const save = useLinkWrite({
    link: reviewLinkQuery(token),
    write: (own: OwnScore, attempt) => score(token, application, own, attempt),
    // Runs after useLinkWrite has put the new page into the cache or read it again, so the
    // parent's list is already changing when onScored moves the focus.
    onSuccess() {
      announce(t("reviewPage.saved", { name }));
      onScored();
    },
    failure: { not_open: t("errors.not_open"), otherwise: t("errors.generic") },
  });

  // Pairs of label and value, without those that have no value. A format of "talk", an empty level
  // and 30 minutes give two rows; a length of 0 gives none. A format or level without a
  // translation is shown as it came, through defaultValue.
  const facts = [
    [t("facts.format"), format && t(`format.${format}`, { defaultValue: format })],
    [t("facts.level"), level && t(`level.${level}`, { defaultValue: level })],
    [t("facts.length"), minutes && t("reviewPage.minutes", { count: minutes })],
  ].filter(([, value]) => value);
  // An empty list inside flatMap adds nothing, so an entry that readWebAddress can't read
  // disappears: three entries with one unreadable give two links. What is shown and opened is the
  // address it returns, not the text as it was typed.
  const links = application.links.flatMap((link) => readWebAddress(link) ?? []);
  // The tabIndex of -1 lets the list focus the card from code without making it a stop for the Tab
  // key. The person gets a line of their own only below a title; without one, the heading is
  // already their name.
  return (
    <SurfaceCard
      as="article"
      aria-label={name}
      tabIndex={-1}
      className="tw:flex tw:scroll-mt-4 tw:flex-col tw:gap-4 tw:outline-none"
    >
      <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-x-3 tw:gap-y-2">
        <div className="tw:min-w-0">
          <h2 className="tw:text-lg tw:font-semibold tw:wrap-anywhere">{name}</h2>
          {title && person && <p className="tw:text-ink-soft tw:wrap-anywhere">{person.name}</p>}
        </div>
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {kind && <Badge size="small" text={t(`kind.${kind}`, { defaultValue: kind })} />}
          {mine && <Badge size="small" variant="success" text={t("review.outOf", { score: mine.score })} />}
        </div>
      </div>
      {summary && <p className="tw:whitespace-pre-line tw:wrap-anywhere">{summary}</p>}
      {(facts.length > 0 || answers.length > 0) && (
        <DefinitionList>
          {facts.map(([label, value]) => (
            <DefinitionItem key={label} label={label}>
              {value}
            </DefinitionItem>
          ))}
          {answers.map(({ question, answer }) => (
            <DefinitionItem key={question} label={question} className="tw:col-span-full tw:[&_dt]:wrap-anywhere">
              <span className="tw:whitespace-pre-line">{answer}</span>
            </DefinitionItem>
          ))}
        </DefinitionList>
      )}
      {links.length > 0 && (
        <ul>
          {links.map((link) => (
            <li key={link}>
              <a href={link} target="_blank" rel="noopener noreferrer" className="tw:underline tw:wrap-anywhere">
                {link}
              </a>
            </li>
          ))}
        </ul>
      )}
      <ScoreForm applicationId={application.id} own={mine} onSave={save} />
    </SurfaceCard>
  );
}
