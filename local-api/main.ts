import { WHITE_LABEL_PATH } from "./messaging/classic/mailchimp.ts";
import { DEMO } from "./seed.ts";
import { start } from "./server.ts";

const { url, stop } = await start({
  port: Number(process.env.PORT ?? 8787),
  pages: process.env.PAGES,
  config: process.argv.includes("--white-label") ? { WHITE_LABEL_URL: WHITE_LABEL_PATH } : {},
  isDemo: true,
});
console.log(`\n  The dashboard is at ${url}\n  Sign in as ${DEMO.email} with the password ${DEMO.password}\n`);
console.log(`  The mailbox, the shop, the door and the clock are at ${url}/_outside`);
console.log(`  Passkeys need a host name: ${url.replace("127.0.0.1", "localhost")}\n`);
for (const signal of ["SIGINT", "SIGTERM"] as const)
  process.once(signal, () => void stop().then(() => process.exit(0)));
