/*
 * Renders a page section filled with callouts, badges, status pills and four cards, so that their
 * variants can be seen side by side. The component takes no props and keeps no state: what it
 * shows comes from literals in the markup and from two constants, one standing in for a query and
 * one listing pill tones. Handlers are empty functions, so dismissing a callout or picking another
 * status changes nothing here.
 */
import { Badge } from "../badges/Badge";
import { Button } from "../actions/Button";
import { Callout } from "../status/Callout";
import { Card } from "./Card";
import { DashboardSectionShell } from "./DashboardSectionShell";
import { EmptyState } from "../status/EmptyState";
import { LoadState } from "../status/LoadState";
import { StatusPill, type StatusTone } from "../badges/StatusPill";

/**
 * Has no data and no error while fetching, which is what the "Loading" card passes on as it is.
 * The "Failed" card spreads the same object and overrides isError, error and isFetching, so data
 * stays undefined there too. Both cards share this object, so a change to a field here reaches the
 * failed case unless that one overrides it.
 */
const query = { data: undefined, isError: false, error: null, isFetching: true, refetch: () => {} };
/**
 * Each tone serves as a pill's value and also as value, label and tone of an option. The five
 * entries therefore give five pills with five options each, and every pill finds its own value
 * among its options. The names must differ, since they are the React keys as well.
 */
const tones: StatusTone[] = ["mint", "lavender", "peach", "neutral", "muted"];

export default function CardExample() {
  // The six badge variants are drawn twice, first small with an icon, then in the default size
  // without one. Both lists are written "as const" so that each entry keeps its literal type
  // instead of widening to string.
  return (
    <div className="tw:-m-4 tw:bg-canvas tw:p-4">
      <DashboardSectionShell
        title="Promotions"
        subtitle="Discount codes and presales of this event."
        actions={
          <>
            <Button variant="tertiary">Export</Button>
            <Button>New promotion</Button>
          </>
        }
      >
        <Callout>You have changes that buyers don't see yet.</Callout>
        <Callout iconName="warning" role="alert" onDismiss={() => {}}>
          Sales stop tonight at 23:59.
          <Button variant="tertiary" size="xs">
            Change
          </Button>
        </Callout>
        <Callout iconName="tick-circle">Your payout details are verified.</Callout>
        <Callout iconName="error-circle">We couldn't charge your card.</Callout>
        <div className="tw:grid tw:gap-4 tw:lg:grid-cols-2">
          <Card
            icon="fa-key"
            title="API key"
            subtitle="For your own tools."
            addition={<Badge size="small" text="3" />}
            rightAction={
              <Button variant="tertiary" size="sm">
                Generate
              </Button>
            }
          >
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {(["success", "pending", "danger", "orin", "silver", "tertiary"] as const).map((variant) => (
                <Badge key={variant} variant={variant} text={variant} size="small" iconName="clock-2" />
              ))}
            </div>
            <div className="tw:mt-3 tw:flex tw:flex-wrap tw:gap-2">
              {(["success", "pending", "danger", "orin", "silver", "tertiary"] as const).map((variant) => (
                <Badge key={variant} variant={variant} text={variant} />
              ))}
            </div>
            <div className="tw:mt-3 tw:flex tw:flex-wrap tw:gap-2">
              {tones.map((tone) => (
                <StatusPill
                  key={tone}
                  value={tone}
                  options={tones.map((value) => ({ value, label: value, tone: value }))}
                  onChange={() => {}}
                />
              ))}
            </div>
          </Card>
          <Card title="Orders">
            <EmptyState
              iconName="orders"
              title="No orders yet"
              description="Orders appear here as soon as the first buyer checks out."
              actions={<Button size="sm">Share the event</Button>}
            />
          </Card>
          <Card title="Loading">
            <LoadState of={query}>{() => null}</LoadState>
          </Card>
          <Card title="Failed">
            <LoadState
              of={{ ...query, isError: true, error: new Error("The server is taking a break."), isFetching: false }}
            >
              {() => null}
            </LoadState>
          </Card>
        </div>
      </DashboardSectionShell>
    </div>
  );
}
