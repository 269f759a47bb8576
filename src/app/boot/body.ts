// Runs in the boot page's body, right after the loader's own element.
import { startBootLoader } from "./boot-loader";
import { bootTips } from "./tips";

Object.assign(window, { __KS_BOOT_TIPS__: bootTips });
startBootLoader(bootTips);
