/*
 * Loads the event's blocks and shows their totals, then their cards in up to two groups, the
 * event's own people before ticket buyers. Opening a card sets the opened id, from which the
 * drawer's block is looked up in the loaded list. The drawer and the add button both set `edited`,
 * which mounts the form. One set of actions serves drawer and form.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { currentOf } from "@/kernel/lists/current-of";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { sum } from "@/kit/charts/figures";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { hotelBlocksWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { BlockDrawer } from "./BlockDrawer";
import { BlockForm } from "./BlockForm";
import { HotelBlockCards } from "./HotelBlockCards";
import { freeIn, hotelBlocksQuery, isForBuyers, useHotelBlockActions, type HotelBlock } from "./hotel-blocks";

/** The rooms that are held at hotels, for the event's own people and for ticket buyers. */
export function BlocksPanel() {
  const { t } = useTranslation("eventHotelBlocks");
  const { eventId, canManage } = useWorkspace();
  const blocks = useQuery(hotelBlocksQuery(eventId));
  const actions = useHotelBlockActions(eventId);
  const opened = useOpenRecord("block");
  // Undefined while the form is closed, "new" while a block is added, and otherwise the block
  // being changed. The form's block is looked up from this and the loaded list at each render.
  const [edited, setEdited] = useState<HotelBlock | "new">();
  const open = useOpenRow(blocks.data, opened.id);
  // Waits for at least one block, since the tour has an anchor on a card.
  useWalkthrough(hotelBlocksWalkthrough, { enabled: !!blocks.data?.length });

  // A group without blocks is dropped, so the first one left has place 0 and holds the tour's
  // card. With blocks for ticket buyers alone, that is the "attendees" group. The keys also pick
  // the headings' texts.
  const groupsOf = (all: HotelBlock[]) =>
    [
      { key: "own", blocks: all.filter((block) => !isForBuyers(block)) },
      { key: "attendees", blocks: all.filter(isForBuyers) },
    ].filter((group) => group.blocks.length);
  // Closed blocks count in none of the totals: one open block of 15 room nights and a closed one
  // of 10 give 15 held. What is left need not be held minus booked, because freeIn gives 0 for a
  // buyers' block past its last day, while its held and booked nights still count.
  const total = (all: HotelBlock[], of: (block: HotelBlock) => number) =>
    sum(all.filter(({ status }) => status !== "closed").map(of));

  return (
    <DashboardSectionShell
      subtitle={t("subtitle")}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("actions.add")}
          </Button>
        )
      }
    >
      <LoadState
        of={blocks}
        failedTitle={t("errors.loadTitle")}
        empty={<EmptyState iconName="building" title={t("empty.title")} description={canManage && t("empty.body")} />}
      >
        {(all) => (
          <>
            <StatStrip
              items={[
                { key: "held", label: t("totals.held"), value: total(all, ({ roomNights }) => roomNights.held) },
                {
                  key: "booked",
                  label: t("totals.booked"),
                  value: total(all, ({ roomNights }) => roomNights.pickedUp),
                },
                { key: "left", label: t("totals.left"), value: total(all, freeIn) },
              ]}
            />
            {groupsOf(all).map((group, place) => (
              <section key={group.key} className="tw:flex tw:flex-col tw:gap-3">
                <h2 className="tw:text-base tw:font-semibold">{t(`groups.${group.key}`)}</h2>
                <HotelBlockCards blocks={group.blocks} onOpen={opened.open} firstIsTourStop={!place} />
              </section>
            ))}
          </>
        )}
      </LoadState>
      {open && <BlockDrawer block={open} actions={actions} onEdit={() => setEdited(open)} onClose={opened.close} />}
      {edited && (
        <BlockForm block={currentOf(blocks.data, edited)} actions={actions} onClose={() => setEdited(undefined)} />
      )}
    </DashboardSectionShell>
  );
}
