/*
 * Switches one drawer between two views: a form that starts a vendor search, and the first of the
 * runs with the vendors it found. A submitted form starts a run and turns to the results. From a
 * vendor's card a ContactVendorDialog opens, and the thread it adds goes on to the parent through
 * onAdded. Closing goes through the guard, which the form tells of unsaved input.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import type { VendorOption } from "../research-results";
import { ResearchRunCard } from "../ResearchRunCard";
import type { useResearch } from "../research-runs";
import { useGuardedClose } from "../useGuardedClose";
import { useCollection } from "../useCollection";
import { vendorThreads, type VendorThread } from "./vendor-threads";
import { ContactVendorDialog } from "./ContactVendorDialog";
import { FindVendorsForm } from "./FindVendorsForm";
import { VENDOR_LANES } from "./lanes";
import { VendorOptionCard } from "./VendorOptionCard";

interface FindVendorsDrawerProps {
  /**
   * The parent calls the hook and passes its result down, so the panel behind the drawer and the
   * drawer itself show the same runs.
   */
  research: ReturnType<typeof useResearch<"find_vendors">>;
  /** Somebody can be written to now. */
  onAdded: (thread: VendorThread) => void;
  onClose: () => void;
}

/** Asks Orin for vendors, and shows whom she has found last. */
export function FindVendorsDrawer({ research, onAdded, onClose }: FindVendorsDrawerProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production.find" });
  // A vendor with an open thread gets no contact action, while one whose threads are all closed
  // can be contacted again. The match is by exact name.
  const openThreads = useCollection(vendorThreads).rows.filter((thread) => !VENDOR_LANES.closed(thread));
  const [run] = research.runs;
  // The run is looked at on the first render only. One that turns up later doesn't take the form
  // away from somebody who is filling it in.
  const [isAsking, setAsking] = useState(!run);
  const guard = useGuardedClose(onClose);
  const [contacted, setContacted] = useState<VendorOption>();
  // Empty while the run has no output. The check of the kind also narrows the type, so that
  // `vendors` can be read.
  const vendors = run?.output?.kind === "find_vendors" ? run.output.vendors : [];
  return (
    <Drawer
      open
      title={t("title")}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-4"
      onClose={guard.close}
    >
      {isAsking || !run ? (
        <>
          <p className="tw:text-ink-soft">{t("hint")}</p>
          <FindVendorsForm
            onUnsaved={guard.onUnsaved}
            onSubmit={async (request) => {
              await research.start(request);
              // Reached only when the start succeeded. If it rejects, the form stays and the
              // failure goes back to it.
              setAsking(false);
            }}
          />
        </>
      ) : (
        <>
          <ResearchRunCard run={run}>
            {!research.isBusy && (
              <Button size="sm" variant="tertiary" fitContent onClick={() => setAsking(true)}>
                {t("again")}
              </Button>
            )}
          </ResearchRunCard>
          {vendors.map((vendor) => (
            <VendorOptionCard
              key={vendor.id}
              vendor={vendor}
              onContact={
                openThreads.some(({ vendorName }) => vendorName === vendor.name)
                  ? undefined
                  : () => setContacted(vendor)
              }
            />
          ))}
        </>
      )}
      {contacted && (
        <ContactVendorDialog vendor={contacted} onAdded={onAdded} onClose={() => setContacted(undefined)} />
      )}
      {guard.question}
    </Drawer>
  );
}
