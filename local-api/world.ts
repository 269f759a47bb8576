import type { SessionUser } from "../src/kernel/session/session-user.ts";
import type { Event } from "../src/kernel/events/event.ts";
import { Clock } from "./clock.ts";
import { Collection } from "./table.ts";
import { seedBrands, seedEvents, seedTours, seedUsers } from "./seed.ts";

export interface UserRow extends SessionUser {
  password: string;
  /** The second factor's code, for an account that has one. */
  twoFactorCode?: string;
  phone?: string;
}

export interface BrandRow {
  id: string;
  displayName: string;
  slug: string;
  country: string;
  currency: string;
  imageURL: string | null;
  /** The brand of which this is a sub-brand. */
  parentId?: string | null;
  [setting: string]: unknown;
}

/** An event as the API keeps it; its owner and the people's roles become relationships of the answer. */
export type EventRow = Omit<Event, "owner" | "self"> & {
  version: number;
  ownerId: string;
  /** Buyers don't see the new date until it is disclosed. */
  flagPostponedDateHidden?: boolean;
};

export interface TourRow {
  id: string;
  displayName: string;
  slug: string;
  description?: string;
  bannerURL?: string;
  backgroundURL?: string;
  /** The brand whose team runs it too; "" for a tour with only a team of its own. */
  ownerId: string;
  eventIds: string[];
}

interface SessionRow {
  id: string;
  userId: string;
  pendingTwoFactor: boolean;
}

/** Everything that the platform knows, for as long as the server runs. */
export class World {
  readonly clock = new Clock();
  /** Where the server listens, for the links that people pass on. */
  origin = "http://127.0.0.1";
  /** What is seeded later, when it is first asked for, is still made up for this moment. */
  readonly startedAt = this.now();
  readonly users = new Collection<UserRow>(seedUsers());
  readonly sessions = new Collection<SessionRow>();
  readonly brands = new Collection<BrandRow>(seedBrands());
  readonly tours = new Collection<TourRow>(seedTours());
  readonly events = new Collection<EventRow>(seedEvents(this.startedAt));

  now(): Date {
    return this.clock.now();
  }
}
