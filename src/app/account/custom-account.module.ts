import { NgModule } from '@angular/core';
import { CognitoService } from '../../core/account/cognito.service';
import { NativeShellService } from '../../core/shell/native-shell.service';
import { UtilService } from '../../core/util/util.service';
import { childRoutes } from '../shared/child-routes';
import { CustomAccountRoutes } from './custom-account.routes';

/** The pages under "/account". They have their own instances of these services. */
@NgModule({ providers: [childRoutes(CustomAccountRoutes), CognitoService, NativeShellService, UtilService] })
export class CustomAccountModule {}
