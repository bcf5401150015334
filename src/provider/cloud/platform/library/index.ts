export * as apps from './app';
export * as auth from './auth';
export * as firestore from './firestore';
export * as functions from './functions';
export * as storage from './storage';
