/*
 * Draws a subject as a small badge, with an icon and a colour chosen by its type. A caller that
 * has looked up the name passes it; otherwise `subjectText` makes one from the subject alone.
 */
import { Badge } from "@/kit/badges/Badge";
import type { IconName } from "@/kit/icons/Icon";
import type { Subject, SubjectType } from "./subject";
import { subjectText } from "./task-words";

/**
 * Not every type has a look of its own. One that is missing here, such as `speaker`, gets the
 * "person" icon in the faint colour, so a new type works without an entry.
 */
const LOOKS: Partial<Record<SubjectType, [icon: IconName, color: string]>> = {
  event: ["events", "tw:text-ink-faint"],
  artist: ["music", "tw:text-accent"],
  crew: ["team", "tw:text-positive"],
  stage: ["location-pin", "tw:text-caution"],
  film: ["film", "tw:text-accent"],
  sponsor: ["star", "tw:text-caution"],
  volunteer: ["people", "tw:text-positive"],
  sales_vendor: ["basket", "tw:text-caution"],
};

interface SubjectChipProps {
  subject: Subject;
  /** As `useSubjectNames` has it. */
  name?: string;
  className?: string;
}

/** What a document, a task or a meeting is about. The page has loaded the catalogue "mobile". */
export function SubjectChip({ subject, name = subjectText(subject), className }: SubjectChipProps) {
  const [iconName, color] = LOOKS[subject.type] ?? ["person", "tw:text-ink-faint"];
  return (
    <Badge
      variant="tertiary"
      className={className}
      iconName={iconName}
      iconSize={11}
      iconClassName={color}
      text={name}
    />
  );
}
