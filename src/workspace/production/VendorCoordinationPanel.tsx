/*
 * Shows the vendor threads of one lane, with at most one of them open. The choice isn't kept here:
 * lane and thread come in through `opened`, and each change goes out through onOpen for the parent
 * to store. The lanes are offered twice, as a select on narrow screens and as tabs on wider ones;
 * both are rendered from the same options, and CSS hides one of them.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { noted } from "@/kit/values/sentences";
import { useCollection } from "../useCollection";
import { vendorThreads } from "./vendor-threads";
import { threadsIn, VENDOR_LANES, type VendorLane } from "./lanes";
import { VendorThreadRow } from "./VendorThreadRow";

interface VendorCoordinationPanelProps {
  /** The one thread that is open, and the lane that is shown. */
  opened: { thread?: string; lane: VendorLane };
  /**
   * Gets the whole new choice and not just what changed, so a missing thread means that none is
   * open.
   */
  onOpen: (opened: { thread?: string; lane: VendorLane }) => void;
  /** What Orin is looking for. */
  research: ReactNode;
}

export function VendorCoordinationPanel({ opened, onOpen, research }: VendorCoordinationPanelProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production" });
  // Handed whole to LoadState below. There isEmpty is false throughout, so the lanes stay visible
  // even without a single thread, and the text for an empty lane is chosen here.
  const threads = useCollection(vendorThreads);
  const { lane } = opened;
  return (
    <Card
      icon="shared-node"
      title={t("vendors.title")}
      subtitle={t("vendors.subtitle")}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
      data-walkthrough="em-production-vendors"
    >
      {research}
      <LoadState of={threads} isEmpty={() => false}>
        {(rows) => {
          const shown = threadsIn(lane, rows);
          // The lanes come in the key order of VENDOR_LANES, and empty ones are offered too. Their
          // counts use threadsIn just as the list does, so a lane's number matches its rows. The
          // cast is needed because Object.keys returns plain strings.
          const lanes = (Object.keys(VENDOR_LANES) as VendorLane[]).map((value) => ({
            value,
            label: noted(t(`vendors.lanes.${value}`), threadsIn(value, rows).length),
          }));
          // Leaves the thread out, so changing the lane closes the open one.
          const open = (value: VendorLane) => onOpen({ lane: value });
          return (
            <>
              <Select
                className="tw:sm:hidden"
                ariaLabel={t("vendors.title")}
                options={lanes}
                value={lanes.find(({ value }) => value === lane)}
                onChange={(chosen) => chosen && open(chosen.value)}
              />
              <TabsGroup
                className="tw:max-sm:hidden"
                name="vendor-lane"
                aria-label={t("vendors.title")}
                tabs={lanes}
                selectedValue={lane}
                onChange={open}
              />
              {shown.length ? (
                <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
                  {shown.map((thread) => {
                    // Toggling the open row sends undefined and closes it. Toggling another sends
                    // that row's id, which closes the former one as well, since just one id is
                    // held.
                    const isOpen = thread.id === opened.thread;
                    return (
                      <VendorThreadRow
                        key={thread.id}
                        thread={thread}
                        isOpen={isOpen}
                        onToggle={() => onOpen({ lane, thread: isOpen ? undefined : thread.id })}
                      />
                    );
                  })}
                </ul>
              ) : (
                <p className="tw:py-2 tw:text-ink-soft">{t("vendors.none")}</p>
              )}
            </>
          );
        }}
      </LoadState>
    </Card>
  );
}
