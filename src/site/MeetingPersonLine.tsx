/*
 * Draws a person's name with up to three lines below it: their work, their interests and what they
 * are looking for. Without a person it says that they have left.
 */
import { Badge } from "@/kit/badges/Badge";
import { comma } from "@/kit/values/sentences";
import type { MeetingPerson } from "./networking-people";
import { useNetworkingLabels } from "./useNetworkingLabels";

interface MeetingPersonLineProps {
  /** Null once they have left the directory. */
  person: MeetingPerson | null;
  exhibitor?: boolean;
}

/** Somebody who can be met, and what they are after. */
export function MeetingPersonLine({ person, exhibitor = false }: MeetingPersonLineProps) {
  const { t } = useNetworkingLabels();
  if (!person) return <span className="tw:text-ink-soft">{t("people.someoneLeft")}</span>;
  const { name, interests, lookingFor } = person;
  // Empty parts are dropped before joining, so a person with a company but no job title gets no
  // stray separator.
  const work = [person.jobTitle, person.company].filter(Boolean).join(" · ");
  // Entries that come out empty or false are skipped when drawn. An exhibitor's `lookingFor`
  // stands as it was written, while anybody else's is set into a sentence.
  const lines = [
    work,
    interests.length > 0 && t("people.interests", { interests: interests.join(comma()) }),
    lookingFor && (exhibitor ? lookingFor : t("people.lookingFor", { text: lookingFor })),
  ];
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-0.5 tw:wrap-anywhere">
      <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium tw:text-ink">
        {name}
        {exhibitor && <Badge size="small" text={t("meetings.exhibitor")} />}
      </span>
      {lines.map(
        (line) =>
          line && (
            <span key={line} className="tw:text-sm tw:whitespace-pre-line tw:text-ink-soft">
              {line}
            </span>
          ),
      )}
    </div>
  );
}
