import { Component, type ReactNode } from 'react';

/** What fails as it is drawn would end the app past everybody who watches for errors: this hands it to them. */
export class DrawingErrors extends Component<{ children: ReactNode }> {
  static getDerivedStateFromError = () => ({ hasFailed: true });

  override state = { hasFailed: false };

  override componentDidCatch(error: unknown): void {
    ErrorUtils.getGlobalHandler()(error, true);
  }

  override render(): ReactNode {
    return this.state.hasFailed ? null : this.props.children;
  }
}
