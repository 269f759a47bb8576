/*
 * Maps the section keys sent by the server to the screens that show them. Each entry pairs a
 * schema with a lazily loaded screen, and the section helper wraps the two so that the data is
 * checked before the screen sees it. Loading and failure are contained within each section: one
 * that can't be read or drawn offers a retry while its neighbours stay usable. A retry fetches the
 * whole page again, since the sections arrive together in one answer.
 */
import { Suspense, useMemo, type ComponentType } from "react";
import { parse, type Schema } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { Card } from "@/kit/layout/Card";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { lazyPart } from "@/kit/lazy-part";
import { LeadsData, SponsorData } from "./exhibitor/leads";
import { MeetingsData } from "./exhibitor/meetings";
import { FilesData } from "./files/requested-files";
import { organisationLinkQuery } from "./organisation-link";
import { PeopleData } from "./people";
import { DeliveriesData } from "./supplies/deliveries";
import { KitOrdersData } from "./supplies/kit-orders";
import { SuppliesData } from "./supplies/supplies";

/**
 * Data is unknown by default because the page hands over sections unread; a screen names its own
 * type and gets the parsed record.
 */
export interface OrganisationSectionProps<Data = unknown> {
  token: string;
  data: Data;
  /** The page takes no more changes. */
  closed: boolean;
}

interface Section<Data> {
  /** The section's `data`. */
  of: Schema<Data>;
  /**
   * Text catalogues that the screen needs beyond those already on the page; they are handed to
   * lazyPart together with it.
   */
  catalogues?: string[];
  /**
   * A function, so that the import starts when the section is needed and not when this table is
   * built.
   */
  screen: () => Promise<ComponentType<OrganisationSectionProps<Data>>>;
}

/** Most organisations have one or two sections: the code and texts of each come only with it. */
function section<Data>({ of, catalogues, screen }: Section<Data>) {
  // Made once per table entry, outside the components. Made during a render it would be a new
  // component each time, and React would mount the screen afresh and lose its state.
  const Screen = lazyPart(screen, catalogues);
  function OrganisationSection({ data: sent, ...props }: OrganisationSectionProps) {
    // Parsing during the render lets a bad record end up in the error boundary around this
    // component. The memo gives the screen the same object until the server's data changes.
    const data = useMemo(() => parse(of, sent), [sent]);
    return (
      <Suspense
        fallback={
          <Card>
            <LoadingPanel />
          </Card>
        }
      >
        <Screen {...props} data={data} />
      </Suspense>
    );
  }
  // The boundary sits in a component of its own because it only catches what is thrown below it,
  // and the parsing happens in OrganisationSection.
  return (props: OrganisationSectionProps) => {
    // The key of the whole page's query. Retrying waits for that refresh before it resets the
    // boundary, as a reset with the old data would fail in the same way again.
    const { queryKey } = organisationLinkQuery(props.token);
    return (
      <ErrorBoundary
        resetKey={props.data}
        fallback={(_, reset) => <RetryPanel onRetry={() => refresh({ queryKey }).then(reset)} />}
      >
        <OrganisationSection {...props} />
      </ErrorBoundary>
    );
  };
}

/** The screens by the server's names for them. */
export const organisationPortalSections: Record<string, ComponentType<OrganisationSectionProps>> = {
  people: section({ of: PeopleData, screen: async () => (await import("./PeopleSection")).PeopleSection }),
  files: section({
    of: FilesData,
    catalogues: ["eventFileRequests"],
    screen: async () => (await import("./files/FilesSection")).FilesSection,
  }),
  meetings: section({
    of: MeetingsData,
    catalogues: ["eventNetworking"],
    screen: async () => (await import("./exhibitor/MeetingsSection")).MeetingsSection,
  }),
  leads: section({
    of: LeadsData,
    catalogues: ["eventLeads", "eventDesks"],
    screen: async () => (await import("./exhibitor/LeadsSection")).LeadsSection,
  }),
  sponsor: section({
    of: SponsorData,
    catalogues: ["eventLeads"],
    screen: async () => (await import("./exhibitor/SponsorDeliverablesSection")).SponsorDeliverablesSection,
  }),
  deliveries: section({
    of: DeliveriesData,
    catalogues: ["eventDeliveries"],
    screen: async () => (await import("./supplies/DeliveriesSection")).DeliveriesSection,
  }),
  kit_orders: section({
    of: KitOrdersData,
    catalogues: ["eventEquipment"],
    screen: async () => (await import("./supplies/KitOrdersSection")).KitOrdersSection,
  }),
  supplies: section({
    of: SuppliesData,
    catalogues: ["eventEquipment", "eventHireLists"],
    screen: async () => (await import("./supplies/SuppliesSection")).SuppliesSection,
  }),
};
