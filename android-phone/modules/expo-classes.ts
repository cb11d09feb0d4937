type Listener = (...args: unknown[]) => void;

export type ExpoClasses = ReturnType<typeof expoClasses>;

/** What Expo's native modules are made of. */
export function expoClasses() {
  class EventEmitter {
    // Made when needed: some libraries use an emitter whose constructor never ran.
    private all?: Map<string, Set<Listener>>;
    private of(event: string) {
      this.all ??= new Map();
      const listeners = this.all.get(event) ?? new Set();
      this.all.set(event, listeners);
      return listeners;
    }
    addListener(event: string, listener: Listener) {
      this.of(event).add(listener);
      return { remove: () => this.removeListener(event, listener) };
    }
    removeListener(event: string, listener: Listener) {
      this.of(event).delete(listener);
    }
    removeAllListeners(event: string) {
      this.of(event).clear();
    }
    listenerCount(event: string) {
      return this.of(event).size;
    }
    emit(event: string, ...args: unknown[]) {
      for (const listener of [...this.of(event)]) listener(...args);
    }
  }
  class SharedObject extends EventEmitter {
    release(): void {}
  }
  class SharedRef extends SharedObject {
    nativeRefType = 'unknown';
  }
  class NativeModule extends EventEmitter {
    readonly __expo_module_name__ = 'native';
  }

  return {
    EventEmitter,
    SharedObject,
    SharedRef,
    NativeModule,
    module: <Members extends object>(members: Members) => Object.assign(new NativeModule(), members),
    /** An error as a native module rejects with it. */
    failure: (code: string, message: string) => Object.assign(new Error(message), { code }),
  };
}
