/*
 * Starts the demo server from environment variables and a command-line flag, prints where to go
 * and how to sign in, then stops the server when the process is told to end.
 */
import { WHITE_LABEL_PATH } from "./messaging/classic/mailchimp.ts";
import { DEMO } from "./seed.ts";
import { start } from "./server.ts";

const port = Number(process.env.PORT ?? 8787);

const { url, stop } = await start({
  port,
  pages: process.env.PAGES,
  config: process.argv.includes("--white-label") ? { WHITE_LABEL_URL: WHITE_LABEL_PATH } : {},
  isDemo: true,
}).catch((error: NodeJS.ErrnoException) => {
  // Other start-up errors are rethrown, so only a taken port gets the short hint.
  if (error.code !== "EADDRINUSE") throw error;
  console.error(`Port ${port} is taken. Stop what runs there, or choose another: PORT=${port + 1} npm start`);
  process.exit(1);
});
// With hot reload the pages have an address of their own, where the API and the world around it answer too.
const shown = process.env.PAGES_URL ?? url;
console.log(`\n  The dashboard is at ${shown}\n  Sign in as ${DEMO.email} with the password ${DEMO.password}\n`);
console.log(`  The mailbox, the shop, the door and the clock are at ${shown}/_outside`);
console.log(`  Passkeys need a host name: ${shown.replace("127.0.0.1", "localhost")}\n`);
// After once has fired, the same signal meets no listener, so repeating it ends the process even
// while stop is still pending.
for (const signal of ["SIGINT", "SIGTERM"] as const)
  process.once(signal, () => void stop().then(() => process.exit(0)));
