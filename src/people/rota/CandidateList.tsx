/*
 * Shows candidates as a list of checkboxes, with a search box when the list is long. The selection
 * belongs to the parent: a tick hands back a whole new array, and only the search text is kept
 * here. People who share a name also get an email address or phone number beside it, so that the
 * right one is ticked.
 */
import { useState } from "react";
import { sharedNames } from "@/kernel/pickers/told-apart";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { EmptyState } from "@/kit/status/EmptyState";
import { NotedCell } from "@/kit/table/NotedCell";
import { searchFor } from "@/kit/values/typed-search";
import { usePeopleLabels } from "../usePeopleLabels";
import { useStaffingLabels } from "./useStaffingLabels";
import type { Candidate } from "./rota";
import { useNeedLabel } from "./useNeedLabel";
import { useShiftPeople } from "./useShiftPeople";

interface CandidateListProps {
  eventId: string;
  candidates: Candidate[];
  /** Those who can't be ticked. One of them may have the name of somebody who can. */
  leftOut?: Candidate[];
  /**
   * May hold older copies of the candidates, so ticks are matched by person and not by object.
   */
  chosen: Candidate[];
  /**
   * Gets the full selection after each tick. The person is taken out first and then added at the
   * end, so nobody is in it twice.
   */
  onChange: (chosen: Candidate[]) => void;
  /** Said where there is nobody. */
  nobody: string;
}

/**
 * Both parts are needed: the same id under two kinds counts as two people.
 */
export const isSamePerson = (one: Candidate, other: Candidate): boolean =>
  one.personKind === other.personKind && one.personId === other.personId;

/**
 * The search box appears from the ninth candidate on.
 */
const LONG = 8;

/** People to tick, with what speaks for each and what against. */
export function CandidateList({ eventId, candidates, leftOut = [], chosen, onChange, nobody }: CandidateListProps) {
  const { t, clashText, reasonLabel, timeLabel } = useStaffingLabels();
  const { recordLine } = usePeopleLabels();
  const needLabel = useNeedLabel();
  const [search, setSearch] = useState("");
  const isFound = searchFor(search);
  // Counts the names of those left out too, so a candidate whose only namesake can't be ticked
  // still gets an address.
  const shared = sharedNames([...candidates, ...leftOut].map(({ personName }) => personName));
  const namesakes = candidates.filter(({ personName }) => shared.has(personName));
  const { personOf } = useShiftPeople(eventId, namesakes, true);
  // Finds the person by object, which works because the namesakes are filtered from the same array
  // as the rows. Email goes before phone, and everybody else gets undefined.
  function addressOf(person: Candidate) {
    const { email, phone } = (namesakes.includes(person) && personOf(person)) || {};
    return email || phone;
  }
  // Joins the hours and the note, either of which may be absent: a note alone is shown without a
  // separator. With neither, the result is empty and no line is made from it.
  const saidText = ({ from, until, note }: NonNullable<Candidate["said"]>) => {
    const hours = (from || until) && `${timeLabel(from)}–${timeLabel(until)}`;
    const said = [hours, note].filter(Boolean).join(" · ");
    return said && t("rota.people.said", { said });
  };
  // Searches name and role as one text. Hiding a row doesn't untick it, since the selection is
  // kept apart from what is shown.
  const shown = candidates.filter(({ personName, role }) => isFound(`${personName} ${role}`));

  if (!candidates.length) return <EmptyState title={nobody} />;
  return (
    <>
      {candidates.length > LONG && (
        <SearchInput value={search} onChange={setSearch} placeholder={t("rota.people.search")} />
      )}
      {!shown.length && <p className="tw:text-ink-soft">{t("rota.people.noMatch")}</p>}
      <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
        {shown.map((person) => {
          // Clashes and missing documents are only shown as cautions here; the checkbox stays
          // usable.
          const against = [...person.clashes.map(clashText), ...person.missing.map(needLabel)];
          return (
            <li key={`${person.personKind} ${person.personId}`} className="tw:py-3">
              <TwCheckbox
                label={
                  <NotedCell
                    isStacked
                    notes={[
                      addressOf(person),
                      [person.role, ...person.reasons.map(reasonLabel)].filter(Boolean).join(" · "),
                      person.record && recordLine(person.record),
                      person.said && saidText(person.said),
                    ]}
                  >
                    {person.personName}
                    {against.map((text) => (
                      <span key={text} className="tw:block tw:text-sm tw:text-caution">
                        {text}
                      </span>
                    ))}
                  </NotedCell>
                }
                checked={chosen.some((each) => isSamePerson(each, person))}
                onChange={({ target }) =>
                  onChange([
                    ...chosen.filter((each) => !isSamePerson(each, person)),
                    ...(target.checked ? [person] : []),
                  ])
                }
              />
            </li>
          );
        })}
      </ul>
    </>
  );
}
