import type { AppRoute } from "@/kernel/frame/route";
import { ACCOUNT_DELETED } from "@/account/account";

export const homeRoutes: AppRoute[] = [
  { path: "/", page: async () => (await import("./HomePage")).HomePage },
  { path: "/events", page: async () => (await import("@/events/lists/EventsPage")).EventsPage },
  { path: "/experiences", page: async () => (await import("@/events/lists/ExperiencesPage")).ExperiencesPage },
  { path: "/brand/:id/events", page: async () => (await import("@/events/lists/BrandEventList")).BrandEventList },
  {
    path: "/event/:id/notes",
    isEvent: true,
    page: async () => (await import("@/events/notes/EventNotesPage")).EventNotesPage,
  },
  { path: "/account", page: async () => (await import("@/account/AccountSettingsPage")).AccountSettingsPage },
  {
    path: `/${ACCOUNT_DELETED}`,
    page: async () => (await import("@/account/deletion/AccountDeletedPage")).AccountDeletedPage,
    for: "everyone",
  },
];
