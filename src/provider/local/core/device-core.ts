import type { Unread } from '../../../common/record';
import { Core, type Settings } from './core';
import { DeviceStore } from './device-store';
import type { Environment } from './environment';

export type DeviceCore = Core<DeviceStore>;

/** A core that starts from the shipped records and keeps its changes on the device, under `storeKey`. */
export function deviceCore(
  shipped: Unread,
  environment: Environment,
  { storeKey, ...settings }: Settings & { readonly storeKey: string },
): DeviceCore {
  return new Core(new DeviceStore(shipped, environment.device, storeKey), shipped, environment, settings);
}
