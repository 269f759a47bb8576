import type { DropResult } from "@/kit/drag/DragArea";
import type { FaqOrder, FaqSection } from "./faq-service";

export const SECTIONS_ZONE = "faq-sections";
export const questionsZone = (sectionIndex: number) => `questions-${sectionIndex}`;

export const orderOf = (sections: FaqSection[]): FaqOrder =>
  sections.map(({ id, questions }) => ({ id, questionIds: questions.map((question) => question.id) }));

/** The sections and questions in that order. What has appeared since follows at the end of its own list. */
export function arranged(sections: FaqSection[], order: FaqOrder): FaqSection[] {
  const kept = order.flatMap(({ id }) => sections.filter((section) => section.id === id));
  const keptOrder = order.filter(({ id }) => kept.some((section) => section.id === id));
  const placed = new Set(keptOrder.flatMap(({ questionIds }) => questionIds));
  const questions = new Map(sections.flatMap((section) => section.questions).map((each) => [each.id, each]));
  return [...new Set([...kept, ...sections])].map((section, index) => ({
    ...section,
    questions: [
      ...(keptOrder[index]?.questionIds ?? []).flatMap((id) => questions.get(id) ?? []),
      ...section.questions.filter(({ id }) => !placed.has(id)),
    ],
  }));
}

const moved = <Item>(items: Item[], from: number, to: number) =>
  items.toSpliced(from, 1).toSpliced(to, 0, items[from]!);

/** The order after a drop; nothing when the drop changes nothing. A question enters another section at its end. */
export function afterDrop(order: FaqOrder, { source, destination }: Pick<DropResult, "source" | "destination">) {
  if (!destination) return undefined;
  const isSameZone = source.droppableId === destination.droppableId;
  if (isSameZone && source.index === destination.index) return undefined;
  if (isSameZone && source.droppableId === SECTIONS_ZONE) return moved(order, source.index, destination.index);

  const [from, to] = [source, destination].map((place) =>
    order.find((_, at) => questionsZone(at) === place.droppableId),
  );
  const questionId = from?.questionIds[source.index];
  if (!questionId || !to) return undefined;
  return order.map((section) => {
    const { id, questionIds: ids } = section;
    if (section === from)
      return {
        id,
        questionIds: isSameZone ? moved(ids, source.index, destination.index) : ids.toSpliced(source.index, 1),
      };
    return section === to ? { id, questionIds: [...ids, questionId] } : section;
  });
}

/** The section that holds a question in `after` which it didn't hold `before`. */
export const receiverOf = (before: FaqOrder, after: FaqOrder): string | undefined =>
  after.find(
    ({ id, questionIds }) =>
      questionIds.length > (before.find((each) => each.id === id)?.questionIds.length ?? Infinity),
  )?.id;
