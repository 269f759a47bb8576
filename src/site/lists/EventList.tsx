/*
 * Draws whichever list it is asked for from that list's plan, which supplies the collection,
 * columns, form fields, statuses and tour. The steps of a row are put together from the caller's
 * own, one for each web address that can be read, and one for each status the row doesn't have.
 * Choosing a status saves it at once through the collection, without opening the form. Several
 * texts are looked up under the list's own key first and then under a shared one.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { readWebAddress } from "@/kit/values/web-address";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ListSection, type ListSectionProps } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { EventListForm } from "./EventListForm";
import { LIST_PLANS, type AnyPlan, type AnyRow, type ListName } from "./plans";
import { useListColumns } from "./useListColumns";

/**
 * `of` is left out because the plan decides it. The rest is spread last onto the section and so
 * replaces what is built here, as `AllocationsList` does with `form`. `stepsOf` is the exception:
 * its steps are put before the built-in ones.
 */
type OwnProps = Partial<Omit<ListSectionProps<AnyRow>, "of">>;

interface EventListProps extends OwnProps {
  list: ListName;
  /** Columns that the list's plan can't describe, before the last one. */
  moreColumns?: ListSectionProps<AnyRow>["columns"];
}

/** One of the event's further lists, as its plan describes it. The other properties are those of its section. */
export function EventList({ list, moreColumns = [], stepsOf, ...own }: EventListProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const plan: AnyPlan = LIST_PLANS[list];
  const { of, tour } = plan;
  const { sectionName } = useWorkspace();
  const { inSentence } = useFormat();
  // An event without a currency is shown in GBP; the form falls back in the same way, and the two
  // should stay alike.
  const currency = useOpenEvent().currency?.currency ?? "GBP";
  const { change, data } = useCollection(of);
  const { confirm, dialog } = useConfirm();
  // The last of these columns stays last, with `moreColumns` put in before it: A, B, C and an
  // extra X are shown as A, B, X, C.
  const columns = useListColumns(plan, list, currency);
  // A plan groups its fields by line, hence the `flat`. Fields that aren't web addresses give an
  // empty array, which `flatMap` drops.
  const addresses = plan.fields.flat().flatMap(({ as, name }) => (as === "web" ? name : []));
  // A list whose plan has no `status` field ends up with an empty array, and so with neither
  // status steps nor a filter.
  const statuses = plan.fields.flat().find(({ name }) => name === "status")?.options ?? [];
  useWalkthrough(tour, { enabled: !!data });
  const title = sectionName(plan.section);

  const stepTo = (status: string) => t("markAs", { status: inSentence(t(`words.status.${status}`)) });

  async function setStatus(row: AnyRow, status: string): Promise<void> {
    // Asks first only when cancelling, and only in lists that have a `cancelMessage`. The empty
    // default makes a missing text falsy, so the change is then saved without a question.
    const message = status === "cancelled" && t(`${list}.cancelMessage`, { defaultValue: "" });
    const question = { title: t("cancelTitle", { name: columns.nameOf(row) }), confirmLabel: stepTo(status) };
    if (message && !(await confirm({ ...question, message, tone: "danger" }))) return;
    // The list tells of a refusal, and goes back to what the server has.
    const saved = await change(row, { status }).catch(() => undefined);
    // A failed save arrives here as undefined, so success isn't announced for it.
    if (saved) notifySuccess(t([`${list}.statusChanged`, "statusChanged"]));
  }

  return (
    <>
      <ListSection
        of={of}
        title={title}
        subtitle={t(`${list}.subtitle`)}
        empty={{ iconName: plan.icon, title: t(`${list}.emptyTitle`), hint: t(`${list}.emptyHint`) }}
        add={t(`${list}.add`)}
        walkthroughId={tour.anchors.header}
        addWalkthroughId={tour.anchors.add}
        data-walkthrough={tour.anchors.list}
        form={(row, { onClose }) => (
          <EventListForm list={list} plan={plan} row={row} name={row && columns.nameOf(row)} onClose={onClose} />
        )}
        removal={(row) => ({
          title: t("removeTitle", { name: columns.nameOf(row) }),
          message: t([`${list}.removeMessage`, "removeMessage"]),
          label: t("remove"),
          notice: t([`${list}.removed`, "removed"]),
        })}
        stepsOf={(row) => [
          ...(stepsOf?.(row) ?? []),
          ...addresses.map((name) => {
            const address = readWebAddress(String(row[name] ?? ""));
            // Without a readable address this gives a falsy value in place of a step, so the array
            // may have gaps.
            return (
              address && {
                label: t(`open.${name}`),
                // `noopener` keeps the opened page from reaching this window, and `noreferrer`
                // from being told where the visit came from.
                onClick: () => void window.open(address, "_blank", "noopener,noreferrer"),
              }
            );
          }),
          ...statuses
            .filter((status) => status !== row.status)
            .map((status) => ({
              label: stepTo(status),
              onClick: () => void setStatus(row, status),
            })),
        ]}
        searched={columns.textsOf}
        filters={
          statuses.length
            ? [
                {
                  name: "status",
                  label: t("fields.status"),
                  any: t("anyStatus"),
                  options: statuses.map((value) => ({ value, label: t(`words.status.${value}`) })),
                  valueOf: ({ status }) => String(status),
                },
              ]
            : []
        }
        noMatches={t("noMatches")}
        columns={[...columns.all.slice(0, -1), ...moreColumns, ...columns.all.slice(-1)]}
        {...own}
      />
      {dialog}
    </>
  );
}
