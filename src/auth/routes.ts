import type { AppRoute } from "@/kernel/frame/route";

export const authRoutes: AppRoute[] = [
  { path: "/signin", for: "guests", page: async () => (await import("./sign-in/SignInPage")).SignInPage },
];
