/** Older addresses, each with the current one whose page and settings it shares. */
export const ROUTE_ALIASES: Record<string, string> = {
  "/brand/:id/messaging/classic": "/brand/:id/messaging",
  "/event/:id/messaging/classic": "/event/:id/messaging",
  "/event/:id/messaging/classic/sms": "/event/:id/messaging/sms",
  "/brand/:id/email-templates/classic": "/brand/:id/email-templates",
  "/event/:id/email-templates/classic": "/event/:id/email-templates",
};
